// What must hold for every note, whatever someone typed or sent.

import { expect, test } from 'vitest';
import { noteBlockMap } from './block-map.ts';
import { highlightCode } from './code-tokens.ts';
import { renderMarkdown } from './markdown.ts';

const PIECES = [
  ...[
    '\n',
    '\n',
    '\n\n',
    ' ',
    '  ',
    '\t',
    'a',
    'mot',
    '1',
    '"',
    "'",
    '<',
    '>',
    '&',
    '|',
    '\\',
    '#',
  ],
  ...[
    '# ',
    '- ',
    '1. ',
    '- [x] ',
    '> ',
    '> [!tip]- ',
    '> [!steps]\n',
    '---',
    '***',
    '**',
    '*',
    '_',
  ],
  ...[
    '__',
    '~~',
    '`',
    '```',
    '```js\n',
    '```mermaid group=a\n',
    '$',
    '$$',
    '\n$$\n',
    '[[',
    ']]',
    '[',
  ],
  ...['](', ')', '![', '![a](b.png)', '[a](https://a.fr/__x__)', 'https://a.fr/_b_', '<a@b.fr>'],
  ...[
    '<span class="c-red">',
    '</span>',
    '<script>',
    '|a|b|\n|-|-|\n|c|d|\n',
    '\uFDD0',
    '\uFDD1',
    '0',
  ],
];

/** The same notes at every run. */
function* randomNotes(count: number): Generator<string> {
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  for (let note = 0; note < count; note++) {
    yield Array.from({ length: 1 + random(40) }, () => PIECES[random(PIECES.length)]).join('');
  }
}

const VOID = new Set(['br', 'hr', 'img', 'path', 'circle']);

/** Names of the outermost elements; throws where a tag is not closed in order. */
function outermost(html: string): string[] {
  const open: string[] = [];
  const found: string[] = [];
  const rest = html.replace(
    /<(\/?)(\w+)((?: [\w-]+(?:="[^"<>]*")?)*) ?\/?>/g,
    (_tag, slash, name) => {
      if (slash) {
        if (open.pop() !== name) throw new Error(`${name} closes out of order in ${html}`);
      } else {
        if (open.length === 0) found.push(name);
        if (!VOID.has(name)) open.push(name);
      }
      return '';
    },
  );
  if (open.length > 0) throw new Error(`${open} stay open in ${html}`);
  if (/[<>\uFDD0\uFDD1]/.test(rest)) throw new Error(`a broken tag or a mark is left in ${html}`);
  return found;
}

test('every tag is whole and closed in order, and the block map counts the blocks', () => {
  for (const note of randomNotes(20_000)) {
    const blocks = outermost(renderMarkdown(note, null, { breaks: note.length % 2 === 0 }));
    const map = noteBlockMap(note);
    const starts = blocks.map((_name, block) => map.startOf(block));
    expect(map.startOf(blocks.length), JSON.stringify(note)).toBe(-1);
    expect(starts, JSON.stringify(note)).not.toContain(-1);
    expect(starts.map(map.blockOf), JSON.stringify(note)).toEqual(starts.map((_, block) => block));
  }
});

const REPEATED = [
  ...[
    '*',
    '_a ',
    '~',
    '[',
    '[[',
    '![',
    '[a](',
    '![a](b',
    '](',
    '$a ',
    '$$a ',
    '`',
    '` `` ',
    '``` ',
    '>',
  ],
  ...[
    '> ',
    ' ',
    '\n',
    '\t',
    'www.',
    'www.a_b.',
    'a.',
    'a@',
    '<a@',
    '&a;',
    ')',
    '|',
    '|-|\n',
    '- ',
    '1',
  ],
  ...[
    '<span class="c-red">',
    '*a **b _c ~~d ',
    '\\',
    '#',
    '"',
    '/*',
    '<!--',
    '<a b="',
    '---\n',
    '```a=" ',
  ],
];

test.each(REPEATED)('a hostile note of %j takes a time that grows with its length', (piece) => {
  const timeFor = (length: number) => {
    const note = `https://a.fr/${piece.repeat(length / piece.length)}`;
    const start = process.cpuUsage(); // other programs do not count
    renderMarkdown(note);
    noteBlockMap(note);
    for (const language of ['js', 'css', 'html', 'python', 'yaml']) highlightCode(language, note);
    return process.cpuUsage(start).user / 1000;
  };
  timeFor(20_000);
  // Ten times the text: a time that grows with its square would be a hundred times as long.
  expect(timeFor(300_000)).toBeLessThan(40 * timeFor(30_000) + 4000);
});

test('a list nested without end is shown all the same', () => {
  const items = Array.from({ length: 3000 }, (_, depth) => `${' '.repeat(2 * depth)}- item`);
  expect(renderMarkdown(items.join('\n')).match(/<li>/g)).toHaveLength(3000);
});

test('quotes in items in quotes without end are shown all the same', () => {
  const lines = Array.from({ length: 2400 }, (_, line) => {
    const depth = line % 100;
    const marks = '>'.repeat(line / 100);
    // A quote begins below the text of the innermost item.
    const begins = depth === 0 ? marks.replace(/>$/, `${' '.repeat(200)}>`) : marks;
    return `${begins}${' '.repeat(2 * depth)}- item`;
  });
  expect(renderMarkdown(lines.join('\n')).match(/item/g)).toHaveLength(2400);
});

test('code behind tabs without end is shown at once', () => {
  const tabs = '\t'.repeat(20_000);
  const start = process.cpuUsage();
  expect(renderMarkdown(`${tabs}\`\`\`\n${tabs}a\n${tabs}\`\`\``)).toContain('<code>a</code>');
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(3000);
});
