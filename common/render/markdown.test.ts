/*
 * Checks the HTML that Markdown becomes, first on chosen examples, then on thousands of generated
 * texts, and last for the time that long lines take. The generated texts have no expected HTML;
 * instead `topElements` reads the tags to see that they nest, and its count is held against the
 * block map of the same text. This ties the renderer and the map together: a change in what counts
 * as a block must reach both.
 */
import { expect, test } from 'vitest';
import { noteBlockMap } from './block-map.ts';
import { renderMarkdown } from './markdown.ts';

test.each([
  ['emphasis', '*a* **b** ~~c~~', '<p><em>a</em> <strong>b</strong> <s>c</s></p>'],
  ['markup that someone sent', '<script>x</script>', '<p>&lt;script&gt;x&lt;/script&gt;</p>'],
  ['tasks', '- [x] a', /^<ul><li class="zr-task zr-task-done">.*a<\/li><\/ul>$/],
  ['a price, not a formula', 'from $5 to $6', '<p>from $5 to $6</p>'],
  ['a header that is no text', '---\ntitle: T\n---\n# A', '<h1>A</h1>'],
  ['a bar in a table cell', '|a|\n|-|\n|`x\\|y`|', /<td><code>x\|y<\/code><\/td>/],
  ['an address with underscores', 'https://a.org/a__b__c', /href="https:\/\/a\.org\/a__b__c"/],
  [
    'an address that runs a script',
    '[x](javascript:alert)',
    '<p><span class="zr-link">x</span></p>',
  ],
  ['media inside the vault alone', '![x](../../a.png)', /src="orvane-vault:\/\/v\/a\.png"/],
])('shows %s', (_case, text, html) => {
  // A string must equal the whole output; a pattern needs to match just a part of it.
  if (typeof html === 'string') expect(renderMarkdown(text)).toBe(html);
  else expect(renderMarkdown(text)).toMatch(html);
});

test('a link to a note that does not exist is marked', () => {
  // The map is keyed by path, while the links name the note by its title alone.
  const notes = new Map([['A/Note.md', { id: 'A/Note.md' }]]);
  const html = renderMarkdown('[[Note]] [[Gone|x]]', notes);
  expect(html).toContain('<a class="zr-wiki" data-target="Note">Note</a>');
  expect(html).toContain('<a class="zr-wiki zr-broken" data-target="Gone">x</a>');
});

/**
 * Mostly delimiters, many of them without their partner, so that joined at random they overlap and
 * stay open.
 */
const PIECES = ['*', '**', '_', '`', '[', ']', '(', ')', '$', '$$', '\n', '\n\n', '> ', '- ', '#'];
PIECES.push(' ', 'a', '```\n', '|', '![', '[[', ']]', '<b "x">', '~~', 'https://a.b/_c_', '1. ');
// U+FDD0 and U+FDD1 are typed here too, so the check that neither reaches the HTML also covers
// input that holds them.
PIECES.push('<span class="c-red">', '</span>', '> [!note] ', '\uFDD00\uFDD1', '"', '&');

test('whatever is typed, elements close in order and nothing of the rendering shows', () => {
  // A fixed seed gives the same texts on each run, so a failure can be repeated. The product stays
  // far below 2^53 and is therefore exact.
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  for (let round = 0; round < 4000; round++) {
    // From 0 to 23 pieces, so the empty text occurs as well.
    const text = Array.from({ length: random(24) }, () => PIECES[random(PIECES.length)]).join('');
    const html = renderMarkdown(text);
    const top = topElements(html);
    // The second argument is the message of a failure: the text and its HTML.
    expect(top, `${JSON.stringify(text)}\n${html}`).toBeGreaterThanOrEqual(0);
    expect(html).not.toMatch(/[\uFDD0\uFDD1]/);
    const map = noteBlockMap(text);
    // The map must hold as many blocks as there are top elements. With 2 of them, block 1 has a
    // start above 0 and block 2 gives -1; with none, block 0 already gives -1.
    expect([map.startOf(top - 1) > 0, map.startOf(top)], JSON.stringify(text)).toEqual([
      top > 0,
      -1,
    ]);
  }
});

test.each([
  ['stars', '*'],
  ['open brackets', '['],
  ['formulas never closed', '$a '],
  ['code never closed', '`a'],
  ['quotes', '> a\n'],
])('a long line of %s takes time in proportion to its length', (_case, piece) => {
  const timeOf = (length: number) => {
    const text = piece.repeat(length);
    const start = performance.now();
    renderMarkdown(text);
    return performance.now() - start;
  };
  // A first run whose time is dropped, so that loading and compiling the code does not weigh on
  // the comparison.
  timeOf(20_000);
  // Ten times the text may take fifty times as long, plus 200 ms for noise on short runs. Time
  // growing with the square of the length would come near a hundredfold.
  expect(timeOf(200_000)).toBeLessThan(50 * timeOf(20_000) + 200);
});

/** How many elements stand at the top, or -1 when one is not closed in order. */
function topElements(html: string): number {
  const open: string[] = [];
  let count = 0;
  // Attribute values with a bare `<` or `>` do not match. The opening tag is then passed over, and
  // its closing tag finds no partner.
  for (const [tag, slash, name] of html.matchAll(
    /<(\/?)([a-z][a-z0-9]*)(?:\s+[\w-]+(?:="[^"<>]*")?)*\s*\/?>/g,
  )) {
    if (slash) {
      // With nothing open, `pop` gives undefined, so a stray closing tag ends here too.
      if (open.pop() !== name) return -1;
    } else {
      if (open.length === 0) count++;
      // Elements that have no closing tag count at the top but are never put on the stack.
      if (!/\/>$/.test(tag) && !/^(?:br|img|hr|input)$/.test(name!)) open.push(name!);
    }
  }
  return open.length === 0 ? count : -1;
}
