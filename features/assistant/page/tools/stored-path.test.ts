import { expect, test } from 'vitest';
import { storedAmong } from './stored-path.ts';

const apart = 'Été/Thé.md'.normalize('NFD');

test.each([
  ['a note whose accents are held apart', 'Été/Thé.md', apart],
  ['its folder, for a new note', 'Été/Café.md', `${'Été'.normalize('NFD')}/Café.md`],
  ['a folder in other letters', 'notes/New.md', 'Notes/New.md'],
  ['a folder of its own', 'Notes 2/New.md', 'Notes 2/New.md'],
  ['no other note in other letters', 'Notes/tea.md', 'Notes/tea.md'],
])('a path means %s', (_case, path, stored) => {
  expect(storedAmong(path, { [apart]: 1, 'Notes/Tea.md': 1, 'Root.md': 1 })).toBe(stored);
});
