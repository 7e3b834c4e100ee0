// What must hold for every site, whatever its notes quote and however they mark it up.

import { expect, test } from 'vitest';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { computeMaximal } from './maximal.ts';

const template =
  '<head>__ORVANE_LANG__ __ORVANE_BASE__ __ORVANE_TITLE__ __ORVANE_DESCRIPTION__</head>';

/** A number below `limit`, the same in every run. */
let seed = 1;
function random(limit: number): number {
  seed = (Math.imul(seed, 1_103_515_245) + 12_345) & 0x7fffffff;
  return (seed >>> 8) % limit;
}
const pick = <T>(values: readonly T[]): T => values[random(values.length)]!;
const list = <T>(length: number, make: (at: number) => T) =>
  Array.from({ length }, (_, at) => make(at));
const sentence = (length: number) => list(length, () => `w${random(500)}`).join(' ');

const disguises: ((text: string) => string)[] = [
  (text) => text,
  (text) => text.toUpperCase(),
  (text) => text.replace(' ', '**, ** '),
  (text) => text.replace(/w(?=\d)/, '&#119;'),
  (text) => text.replace(/w(\d)/, '**w**$1'),
  (text) => text.replaceAll(' ', '\n'),
  (text) => `[${text}](https://x.example/)`,
  (text) => `[x](https://x.example/${encodeURIComponent(text)})`,
  (text) => `\`\`\`\n${text}\n\`\`\``,
  (text) => `| a |\n|---|\n| ${text} |`,
  (text) => `[[${text}]] ![[${text}|${text}]] [${text}](${encodeURIComponent(text)}.md)`,
  (text) => `<!-- ${text} -->`,
];

test('no title and no passage of a private note stands in a site that passed', () => {
  let left = 0;
  for (let vault = 0; vault < 150; vault++) {
    const secrets = list(4, (at) => ({
      title: `secret${at} w${random(500)}`,
      text: sentence(8 + random(8)),
    }));
    const quote = () => {
      const { title, text } = pick(secrets);
      const from = random(4);
      return pick([
        title,
        text,
        text
          .split(' ')
          .slice(from, from + 8)
          .join(' '),
      ]);
    };
    const publicNotes = list(6, (at) => {
      const header = random(4) === 0 ? `---\nmood: ${quote()}\n---\n` : '';
      const quoted = random(3) === 0 ? pick(disguises)(quote()) : '';
      return {
        path: `Work/n${at}.md`,
        source: `${header}${sentence(9)}\n\n${quoted}\n\n${sentence(5)}`,
      };
    });
    const notes = [
      ...publicNotes,
      ...secrets.map(({ title, text }) => ({
        path: `Journal/${title}.md`,
        source: pick([text, `# ${text}`, `- ${text}\n- x`, text.replace(' ', ' **').concat('**')]),
      })),
    ];
    const { result } = computeMaximal({ notes, folder: 'Work', template });
    expect(result.report.scan.passed).toBe(true);
    left += result.report.published.length;

    const site = Array.from(result.files.values(), (file) =>
      wordsOf(`${file}\n\n${renderMarkdown(String(file))}`),
    ).join('\n');
    for (const { title, text } of secrets) {
      const words = text.split(' ');
      const passages = words.slice(7).map((_, at) => words.slice(at, at + 8).join(' '));
      for (const secret of [title, ...passages]) expect(site).not.toContain(` ${secret} `);
    }
  }
  expect(left).toBeGreaterThan(300); // and the others are still published
  expect(left).toBeLessThan(850);
});

/** Read in a way of its own, not with the rules under test. */
function wordsOf(text: string): string {
  const shown = text
    .replace(/<\/?(?:b|strong|em)>/g, '')
    .replace(/&#(\d+);/g, (_reference, code) => String.fromCharCode(code))
    .replace(/%20/g, ' ');
  return ` ${(shown.toLowerCase().match(/[a-z0-9]+/g) ?? []).join(' ')} `;
}
