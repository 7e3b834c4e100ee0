import { expect, test } from 'vitest';
import { boundedEditDistance } from './edit-distance.ts';

test.each([
  ['the same', 'thé', 'thé', 0],
  ['a few letters', 'kitten', 'sitting', 3],
  ['a word in the middle', 'le thé vert', 'le vert', 4],
  ['too long to compare', `a${'x'.repeat(2500)}b`, `a${'y'.repeat(3000)}b`, 3000],
])('%s', (_case, a, b, distance) => {
  expect(boundedEditDistance(a, b)).toBe(distance);
  expect(boundedEditDistance(b, a)).toBe(distance);
});
