import { expect, test } from 'vitest';
import { clipText, cutAtWord, cutText } from './cuts.ts';

test('no cut leaves half an emoji', () => {
  expect(cutText('ab🌿cd', 3)).toBe('ab');
  expect(cutText('ab🌿cd', 4)).toBe('ab🌿');
  expect(clipText('ab 🌿🌿', 5)).toBe('ab…');
});

test.each([
  ['un deux trois', 7, 'un deux'],
  ['un deux trois', 9, 'un deux'],
  ['un deux, trois', 9, 'un deux'],
  ['anticonstitutionnellement', 5, 'antic'],
  ['court', 5, 'court'],
])('%j is cut to %i after a whole word', (text, most, cut) => {
  expect(cutAtWord(text, most)).toBe(cut);
});
