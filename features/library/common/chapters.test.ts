import { expect, test } from 'vitest';
import { chaptersNamed } from './chapters.ts';

const BOOK = ['S/03 Adam.md', 'S/07 Memory.md', 'S/Part 7 - Chapter 10.md', 'S/Index.md'];

test.each([
  ['What is chapter 7 about?', ['S/07 Memory.md']],
  ['Résume le chapitre 10', ['S/Part 7 - Chapter 10.md']],
  ['Compara los capítulos 3 y 7', ['S/03 Adam.md', 'S/07 Memory.md']],
  ['Which 7 chapters matter most?', []],
])('%s', (question, notes) => {
  expect(chaptersNamed(question, BOOK)).toEqual(notes);
});
