import { expect, test } from 'vitest';
import { visualSourceLink } from './source-link.ts';

const notes = ['A/Eau.md', 'B/Eau.md', 'Mer.md', 'C# notes.md', 'x]y.md'];
const nodes = new Map(notes.map((id) => [id, {}]));

test.each([
  ['Mer.md', 'Mer'],
  ['A/Eau.md', 'A/Eau'],
  ['Neuve.md', 'Neuve'],
  ['C# notes.md', undefined],
  ['x]y.md', undefined],
])('%s is named by %s', (path, link) => {
  expect(visualSourceLink(path, nodes)).toBe(link);
});
