import { expect, test } from 'vitest';
import { VersionedLru } from './versioned-lru.ts';

test('the answer that nobody asked for longest goes first', () => {
  const answers = new VersionedLru<number>(2);
  answers.set(1, 'a', 1);
  answers.set(1, 'b', 2);
  answers.set(1, 'b', 3);
  expect([answers.size, answers.get(1, 'a')]).toEqual([2, 1]);
  answers.set(1, 'c', 4);
  expect(['a', 'b', 'c'].map((key) => answers.get(1, key))).toEqual([1, undefined, 4]);
});

test('no answer outlives its version, in either direction', () => {
  const answers = new VersionedLru<number>(2);
  answers.set(4, 'a', 1);
  expect(answers.get(5, 'a')).toBeUndefined();
  expect(answers.get(4, 'a')).toBeUndefined();
});
