import { expect, test } from 'vitest';
import { hasSameWords } from './words-of-note.ts';

const NOTE = '---\ntags: [a]\n---\n# Thé\n\nVoir [[Eau|l’eau]].\n';

test.each([
  [
    'a signature',
    NOTE.replace(']\n', ']\norigin: ai\norigin_tool: ingest\nrole: resource\n'),
    true,
  ],
  ['a link that followed its note', NOTE.replace('[[Eau|', '[[Cuisine/Eau chaude|'), true],
  [
    'a section of connections',
    `${NOTE}\n---\n\n## 🔗 Connexions automatiques\n\n- [[Lait]]\n`,
    true,
  ],
  ['a link in the header', NOTE.replace('a]\n', 'a]\nconnects_to:\n  - "[[Lait]]"\n'), true],
  ['a sentence', `${NOTE}Noir.\n`, false],
  ['a tag', NOTE.replace('[a]', '[a, b]'), false],
])('%s tells whether somebody changed a note', (_case, after, isSame) => {
  expect(hasSameWords(NOTE, after)).toBe(isSame);
});
