import { expect, test } from 'vitest';
import { isUlid, ulid } from './ulid.ts';

test('ids sort in the order in which they were made, also when the clock steps back', () => {
  const now = 1_469_918_176_385;
  const ids = [now, now, now + 1, now - 5000, now - 5000, now + 2].map(ulid);
  expect([...ids].sort()).toEqual(ids);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids.every(isUlid)).toBe(true);
  expect(ids[0]?.slice(0, 10)).toBe('01ARYZ6S41');
});
