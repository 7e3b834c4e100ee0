import { expect, test } from 'vitest';
import type {
  ExtTaskCard,
  IdentityCard,
  MemoryRuleCard,
  ResurfaceCard,
} from '../../common/resurface/ritual-cards.ts';
import { loadDayRitualProfile } from '../profile.ts';
import { isPlayedOut, newRitual, withArrival, withCredit, withNextCard } from './played.ts';

const past = {
  ...({ kind: 'past-self', empty: false, notePath: 'a.md', noteTitle: 'a' } as const),
  ageDays: 90,
  excerpt: '',
};
const lens = { kind: 'model-lens', empty: false, targetPath: 'b.md' } as ResurfaceCard;
const rule = { kind: 'memory-rule', empty: false, rule: 'r' } as MemoryRuleCard;
const task = { kind: 'ext-task', empty: false } as ExtTaskCard;
const portrait = (coldStart: boolean) =>
  ({ kind: 'identity', empty: false, coldStart }) as IdentityCard;

const ritualOf = (cards: ResurfaceCard[], idx = 0) => ({
  ...newRitual(0, 0),
  profile: loadDayRitualProfile([]),
  cards,
  idx,
});

test.each([
  ['joins a ritual under way', [past, lens], 1, rule, true],
  ['stays away when its kind is there', [past, rule], 0, rule, false],
  ['stays away once all are done', [past], 1, task, false],
  ['ends an empty ritual when it has waited', [], 0, task, true],
  ['ends an empty ritual when it is the first portrait', [], 0, portrait(true), true],
  ['leaves a ritual empty when Orvane only now thought of it', [], 0, portrait(false), false],
])('a late card %s', (_case, cards, idx, card, isTaken) => {
  const ritual = withArrival(ritualOf(cards, idx), card);
  expect(ritual?.cards).toEqual(isTaken ? [...cards, card] : undefined);
});

test('a ritual ends after its last card, or when the rest is passed', () => {
  const [first, last] = [ritualOf([past, lens]), ritualOf([past, lens], 1)];
  expect(isPlayedOut(ritualOf([]))).toBe(false); // nothing was done
  expect([first, last].map((ritual) => isPlayedOut(withNextCard(ritual)))).toEqual([false, true]);
  expect(isPlayedOut(withNextCard(first, true))).toBe(true);
  expect(withCredit(first, past).stats).toEqual({ ...first.stats, notesRediscovered: 1 });
});
