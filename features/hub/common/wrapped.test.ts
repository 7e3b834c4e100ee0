import { expect, test } from 'vitest';
import { computeWrappedStats, planReplay, revealedCount, wrappedPeriodLabel } from './wrapped.ts';

const DAY = 86_400_000;
const now = Date.UTC(2026, 2, 13);
const statsOf = (nodeCount: number, edgeCount: number, times: number[] = []) =>
  computeWrappedStats({
    events: [{ at: now - 40 * DAY, xp: 20, action: 'RESOLVE_TENSION' }],
    settledTensions: 0,
    learntCards: 0,
    topology: { nodeCount, edgeCount, hubs: [] },
    topTags: [],
    streakBest: 0,
    times,
    now,
  });

test('a year is told from fifteen notes and eight links on', () => {
  expect([statsOf(14, 100), statsOf(20, 7), statsOf(15, 8)].map(({ missing }) => missing)).toEqual([
    'notes',
    'connections',
    null,
  ]);
});

test('it begins with the first note, and what happened at that moment counts', () => {
  const young = statsOf(15, 8, [now - 40 * DAY]);
  expect([young.tensions, young.xp, wrappedPeriodLabel(young)]).toEqual([1, 20, '2026']);
  expect(wrappedPeriodLabel(statsOf(15, 8, [0, now - 500 * DAY]))).toBe('2025 → 2026');
});

test.each([
  [50, 7000, 1],
  [100, 8333, 1],
  [10_000, 55_000, 4],
])('%i notes grow back in %i ms', (count, duration, batchSize) => {
  const plan = planReplay(count);
  expect([Math.round(plan.durationMs), plan.batchSize]).toEqual([duration, batchSize]);
  expect([0, plan.durationMs].map((at) => revealedCount(plan, at))).toEqual([0, count]);
  expect(revealedCount(plan, duration / 3) % batchSize).toBe(0);
});
