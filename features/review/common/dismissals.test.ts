/*
 * Fills the record of dismissals to its limit of 2000, then checks what one more proposal does to
 * it.
 */
import { expect, test } from 'vitest';
import { dismissalsFrom, withDismissals } from './dismissals.ts';

test('the newest 2000 proposals stay set aside, each with its first time', () => {
  const many = Array.from({ length: 2000 }, (_, at) => ({ id: `n${at}`, kind: 'lier' as const }));
  const full = withDismissals(dismissalsFrom(null), many, 1);
  expect(withDismissals(full, [{ id: 'n5', kind: 'lier' }], 9)).toBe(full);
  const { items } = withDismissals(full, [{ id: 'new', kind: 'classer' }], 9);
  expect(Object.keys(items)).toHaveLength(2000);
  // All 2000 share the time 1, and the tie goes against the one added first, `n0`.
  expect([items.n0, items.new]).toEqual([undefined, { kind: 'classer', at: 9, first: 'new' }]);
});
