/*
 * Checks waitForUserIdle on simulated time: the timers are faked, so Date.now() advances only as
 * they run, and a wait of 90 seconds is measured exactly without being sat through.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { waitForUserIdle } from './idle.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['somebody who has stopped', async () => 5, true, 0],
  ['a machine that does not tell', async () => undefined, true, 0],
  ['a desktop that fails', async () => Promise.reject(new Error()), true, 0],
  ['somebody who never stops', async () => 0, false, 90_000],
])('%s', async (_case, idleSeconds, isIdle, waited) => {
  const start = Date.now();
  const waiting = waitForUserIdle(idleSeconds);
  // Runs each poll in turn; for the user who never stops, that is one a second until the limit.
  await vi.runAllTimersAsync();
  expect([await waiting, Date.now() - start]).toEqual([isIdle, waited]);
});
