import { expect, test } from 'vitest';
import {
  addCognitiveXp,
  addResurfaceBonusXp,
  EMPTY_COGNITIVE_XP,
  soundXpState,
  withActiveDay,
  withAward,
  withBrokenStreak,
} from './progress.ts';
import { emptyStreaks, emptyXpState } from './rules.ts';

test.each([
  [120, { level: 2, levelXp: 70, nextLevelXp: 75 }],
  [125, { level: 3, levelXp: 0, nextLevelXp: 112 }],
])('%i points at once may be worth several levels', (amount, expected) => {
  const award = { reason: 'custom', amount };
  expect(withAward(emptyXpState(), award, 1, true)).toMatchObject({ total: amount, ...expected });
  expect(withAward(emptyXpState(), award, 1)).toEqual(emptyXpState()); // in this build
});

test('a damaged level counts as the first', () => {
  expect(soundXpState({ total: 5, level: 0, nextLevelXp: 0 })).toMatchObject({
    total: 5,
    level: 1,
    nextLevelXp: 50,
  });
});

test('days in a row are days of the calendar', () => {
  const first = withActiveDay(emptyStreaks(), '2026-03-28');
  const second = withActiveDay(first, '2026-03-29'); // 23 hours long in much of Europe
  expect(second).toEqual({ current: 2, longest: 2, totalDays: 2, lastDate: '2026-03-29' });
  expect(withActiveDay(second, '2026-03-28')).toBe(second); // the clock went back
  expect(withBrokenStreak(second, '2026-03-30')).toBe(second);
  const broken = withBrokenStreak(second, '2026-03-31');
  expect(broken).toEqual({ ...second, current: 0 });
  expect(withActiveDay(broken, '2026-03-31')).toMatchObject({ current: 1, longest: 2 });
});

test('a log of thinking grows only where points are earned', () => {
  expect(addCognitiveXp(EMPTY_COGNITIVE_XP, 'RESOLVE_TENSION')).toBe(EMPTY_COGNITIVE_XP);
  const one = addCognitiveXp(EMPTY_COGNITIVE_XP, 'RESOLVE_TENSION', undefined, 5, true);
  expect(one).toEqual({ totalXp: 20, events: [{ action: 'RESOLVE_TENSION', xp: 20, at: 5 }] });
  expect(addResurfaceBonusXp(one, Number.NaN, undefined, 5, true)).toBe(one);
});
