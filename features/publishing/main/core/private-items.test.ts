// What stays of a note that Orvane wrote when one of its links leads to an unpublished note, "x".

import { expect, test } from 'vitest';
import { withoutPrivateParts } from './private-items.ts';

const site = { lang: 'en', isPublished: (name: string) => name === 'A' } as const;

function published(text: string): string {
  const places = Array.from(text.matchAll(/\[\[x/g), ({ index }) => index);
  return withoutPrivateParts(text, places, site)
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

test.each([
  ['a paragraph', 'One.\n\nAs [[x]] says,\nhe goes.\n\nTwo.', 'One.\n\nTwo.'],
  ['what it introduces', 'As [[x]] says:\n\n- He goes.\n\n- Soon.\n\nTwo.', 'Two.'],
  ['code, too', 'As [[x]] says:\n\n```\nHe\n\ngoes.\n```\n\nTwo.', 'Two.'],
  ['a list right below it', 'As [[x]] says\n- He goes.\n\n- Soon.\n\nTwo.', 'Two.'],
  ['what a name in bold stands above', '**[[x]]**\n\nHe goes.\n\nTwo.', 'Two.'],
  ['a line that introduces nothing else', 'One.\n\nSee also:\n\n- [[x]]\n- [[x|y]]', 'One.'],
  ['but not one that does', 'See also:\n\n- [[x]]\n- [[A]]', 'See also:\n\n- [[A]]'],
  ['a paragraph right below a list', '- One\n- Two\nas [[x]] says', '- One'],
  ['not one further down', '- One\n\nAs [[x]] says.\n\n- Two', '- One\n\n- Two'],
  ['a quote', '> He goes.\n>\n> So says [[x]].\n\nTwo.', 'Two.'],
  ['a callout', 'One.\n\n> [!note] He goes\n> As [[x]] says.\n> - Soon.', 'One.'],
  ['one item of a quote', '> One.\n> - [[x]]\n> - Two', '> One.\n> - Two'],
  ['a table without any other row', '| He |\n|--|\n| [[x]] |\n\nTwo.', 'Two.'],
  [
    'a heading with its section',
    '## One\n\n1\n\n## [[x]]\n\n### He\n\ngoes.\n\n## Two\n\n2',
    '## One\n\n1\n\n## Two\n\n2',
  ],
  ['the title alone', '# On [[x]]\n\nOne.', 'One.'],
  ['a section with nothing else', '## One\n\nAs [[x]] says.\n\n## Two\n\n2', '## Two\n\n2'],
  [
    'a sentence by its footnote',
    'He goes.[^1]\n\nTwo.[^2]\n\n[^1]: [[x]]\n[^2]: [[A]]',
    'Two.[^2]\n\n[^2]: [[A]]',
  ],
  [
    'the values of a header',
    '---\ntitle: One\nabout: >\n  As [[x]] says,\n  he goes\nlinks:\n  - "[[x]]"\nrelated: ["[[x]]", "[[A]]"]\ntags: [a]\n---\nTwo.',
    '---\ntitle: One\nrelated: ["[[x]]", "[[A]]"]\ntags: [a]\n---\nTwo.',
  ],
])('%s goes', (_case, text, rest) => {
  expect(published(text)).toBe(rest);
});

const map = (...blocks: string[]) => ['<!-- orvane-autogen:moc -->', ...blocks].join('\n\n');
const order = (...steps: string[]) =>
  ['```', 'LEVEL 0 — ENTRY POINT', ...steps.map((title) => `  → ${title}`), '```'].join('\n');

test.each([
  [
    'names no section after an unpublished note',
    map('## I. He goes', '- [[x]]\n- [[A]]', '## II. Tea', '- [[A]]'),
    map('## I. The Corpus Notes', '- [[A]]', '## II. Tea', '- [[A]]'),
  ],
  [
    'keeps the headings that every map has',
    map('## Connections with the Vault', '- [[x]]\n- [[A]]'),
    map('## Connections with the Vault', '- [[A]]'),
  ],
  [
    'loses nothing for private notes that stand apart',
    map('## I. Tea', '- [[A]]', '**Structuring connection:** A → B', '## Private Notes', '- [[x]]'),
    map('## I. Tea', '- [[A]]', '**Structuring connection:** A → B'),
  ],
  [
    'tells no connections where one is missing',
    map('## I. Tea', '- [[A]]', '**Structuring connection:** A → B', '## II. He', '- [[x]]'),
    map('## I. Tea', '- [[A]]'),
  ],
  [
    'tells no former title in its reading order',
    map('- [[x]]\n- [[B|Tea]]', '## Recommended Reading Order', order('He goes', 'Tea', 'A')),
    map('- [[B|Tea]]', '## Recommended Reading Order', order('Tea', 'A')),
  ],
  [
    'nor with the line ends of another system',
    map('- [[A]]', order('He goes', 'A')).replaceAll('\n', '\r\n'),
    map('- [[A]]', order('A')).replaceAll('\n', '\r\n'),
  ],
  ['nor where it has no link', map('One.', '## Order', order('He goes')), map('One.')],
  [
    'proves nothing of what it said',
    map('- [[A]]', '<!-- orvane-autogen:left 8a1a83d1d613c8cd -->'),
    map('- [[A]]'),
  ],
  ['stays as it is', map('## One', '## Order', order('A')), map('## One', '## Order', order('A'))],
])('a map %s', (_case, text, rest) => {
  expect(published(text)).toBe(rest);
});
