import { expect, test } from 'vitest';
import { noteNamed, storedAmong } from './stored-path.ts';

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

test.each([
  ['[[Thé]]', apart],
  ['the', apart],
  ['Notes/Tea', 'Notes/Tea.md'],
  ['Tea.md', 'Notes/Tea.md'],
  ['Twice', null],
  ['Elsewhere/Tea', null],
  ['../Tea.md', null],
  ['', null],
])('a model that writes %j means the note %s', (name, path) => {
  const notes = { [apart]: 1, 'Notes/Tea.md': 1, 'A/Twice.md': 1, 'B/Twice.md': 1 };
  expect(noteNamed(name, notes)).toBe(path);
});
