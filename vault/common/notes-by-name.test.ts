import { expect, test } from 'vitest';
import { notesNamedLike } from './notes-by-name.ts';

const NOTES = ['A/Le présent épais.md', 'B/Prêts et assurances.md', 'B/Prêt.md', 'Soupe après.md'];

test.each([
  ['pr', ['B/Prêt.md', 'B/Prêts et assurances.md', 'A/Le présent épais.md']],
  ['É', ['A/Le présent épais.md', 'B/Prêts et assurances.md']],
  ['?', []],
])('"%s" finds the notes with a word that begins so', (text, found) => {
  expect(notesNamedLike(text, NOTES)).toEqual(found);
});
