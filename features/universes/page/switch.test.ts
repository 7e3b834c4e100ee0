/*
 * Checks that the stored notice of a new universe is given out once, for its own path, and only
 * while it is fresh.
 */
import { beforeEach, expect, test } from 'vitest';
import { saveUniverseCreatedNotice, takeUniverseCreatedNotice } from './switch.ts';

beforeEach(() => {
  localStorage.clear();
  saveUniverseCreatedNotice('/u/New', 'New', 0);
});

test('a new universe greets once, and no other does', () => {
  expect(takeUniverseCreatedNotice('/u/Other', 1)).toBeUndefined();
  expect(takeUniverseCreatedNotice('/u/New/', 1)).toBe('New');
  expect(takeUniverseCreatedNotice('/u/New', 1)).toBeUndefined();
});

test('a greeting that comes too late is dropped', () => {
  // 900_000 ms is exactly 15 minutes and fresh means less than that, so even another path clears
  // the notice.
  expect(takeUniverseCreatedNotice('/u/Other', 900_000)).toBeUndefined();
  expect(takeUniverseCreatedNotice('/u/New', 1)).toBeUndefined();
});
