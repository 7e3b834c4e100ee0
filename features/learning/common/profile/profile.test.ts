/*
 * Checks the ritual profile from reading and mending it to learning from a day, composing a deck
 * and explaining a card. Small card builders and a neutral set of weights are shared by the tests,
 * so each case spells out just what differs. Expected numbers follow from the limits and rates in
 * the profile code, and changing those constants changes the results here. Several checks compare
 * by identity, because an unchanged profile has to come back as the same object.
 */
import { expect, test } from 'vitest';
import type { ResurfaceCard } from '../resurface/ritual-cards.ts';
import { allocateCardsPerVerb, composeRitualCards, withLateCard } from './compose.ts';
import { interviewOf, priorFromInterview } from './interview.ts';
import { applyPendingDays, recordRitualDay, summarizeRitualEvents } from './learning.ts';
import { msUntilMoment, parseRitualProfile, resetToAuto, setManualVerbWeight } from './profile.ts';
import { seededRandom } from './random.ts';
import { mapVerbs, relativeWeight } from './verbs.ts';
import { ritualProfileWhy, type WhyContext } from './why.ts';

/**
 * Every verb at 1, which is also what a profile without stored weights gets.
 */
const neutral = mapVerbs(() => 1);
const past = (notePath: string): ResurfaceCard => ({
  kind: 'past-self',
  empty: false,
  notePath,
  noteTitle: '',
  ageDays: 40,
  excerpt: '',
});
const due = (nodeId: string): ResurfaceCard => ({
  kind: 'srs-due',
  empty: false,
  nodeId,
  daysOverdue: 0,
  ease: 2.5,
});
/**
 * Its kind belongs to the verb trancher, which is why the late card cases below raise that weight.
 */
const rule: ResurfaceCard = { kind: 'memory-rule', empty: false, rule: 'r', fromCorrections: 2 };

test('a damaged profile is mended field by field', () => {
  // The first two entries both become 'A', the next two are refused, and thirteen more follow to
  // run past the limit of twelve.
  const folders = ['A/', '/A', 'A/../B', '', ...Array.from({ length: 13 }, (_, at) => `F${at}`)];
  const profile = parseRitualProfile({
    weights: { mode: 'manual', manual: { relier: 3, trancher: 0.1, explorer: 'x' } },
    cardCount: { mode: 'manual', manual: 4 },
    domains: { manual: { prefer: folders } },
    moment: { mode: 'manual', manual: '24:00' },
  });
  // 3 is cut to the ceiling, 0.1 raised to the floor, and the text 'x' counts as no number and
  // gives 1.
  expect(profile.weights.manual).toEqual({ ...neutral, relier: 2, trancher: 0.35 });
  // 4 is not among the allowed counts and 24:00 is no time of the day, so both fall back to their
  // defaults although the mode stays manual.
  expect([profile.cardCount.manual, profile.moment.manual]).toEqual([5, 'on-open']);
  // One 'A' and F0 to F10 make the twelve that are kept; F11 and F12 fall off the end.
  expect(profile.domains.manual.prefer).toEqual(['A', ...folders.slice(4, 15)]);
  // Starting from an automatic profile, the four other verbs take over their automatic weights.
  const changed = setManualVerbWeight(parseRitualProfile(null), 'relier', 1.5);
  expect(changed.weights).toEqual({
    mode: 'manual',
    auto: neutral,
    manual: { ...neutral, relier: 1.5 },
  });
  expect(resetToAuto(changed).weights.mode).toBe('auto');
  // The months of a Date count from 0, so this is 13 March at 20:00, half an hour before the
  // moment: 30 * 60 * 1000 ms.
  expect(msUntilMoment('20:30', new Date(2026, 2, 13, 20))).toBe(1_800_000);
});

test.each([
  [5, neutral, mapVerbs(() => 7), mapVerbs(() => 1)],
  [7, neutral, { ...mapVerbs(() => 0), relier: 9 }, { ...mapVerbs(() => 0), relier: 4 }],
])('%i cards are shared out', (count, weights, pool, shares) => {
  // The second row asks for seven cards while just one verb has any; the result stops at four of
  // the nine, so fewer cards than asked for can come back.
  expect(allocateCardsPerVerb(weights, pool, count, seededRandom('s'))).toEqual(shares);
});

test('the first interview leans the ritual towards its goal', () => {
  const interview = interviewOf(
    '{"goalId":"learn","quiz":{"activeProjects":"0-1"},"domains":"Chimie, ;"}',
  );
  // The comma and the semicolon leave blank pieces, which are dropped after trimming, so one name
  // remains.
  expect(interview).toMatchObject({ goal: 'learn', topics: 'one', domainNames: ['Chimie'] });
  const prior = priorFromInterview(interview);
  // 1.84 before levelling and about 1.79 after it, well clear of the bound.
  expect(relativeWeight(prior, 'retenir')).toBeGreaterThan(1.5);
  // A readable profile that tells nothing gives null, not an interview with empty fields.
  expect(interviewOf('{}')).toBeNull();
});

test('the same day makes the same deck, without what is not wanted', () => {
  const pool = [due('Jardin/a.md'), due('flashcard:1'), past('Jardin/b.md'), past('Mer/c.md')];
  const options = { weights: neutral, count: 3, seed: 'day:u' };
  const deckOf = (domains: { prefer: string[]; exclude: string[] }) =>
    composeRitualCards([past('Pré/a.md')], pool, { ...options, domains });
  // Two separate calls with the same seed and pool have to agree, card by card and in order.
  expect(deckOf({ prefer: [], exclude: [] })).toEqual(deckOf({ prefer: [], exclude: [] }));
  // Both cards under Jardin go. The flashcard, whose id names no folder, stays, and the card from
  // Mer comes before the one from Pré.
  expect(deckOf({ prefer: ['Mer'], exclude: ['Jardin'] })).toEqual([
    ...[due('flashcard:1'), past('Mer/c.md'), past('Pré/a.md')],
  ]);
});

test.each([
  ['a neutral profile', neutral, null, true, ['p', 'd', 'r']],
  ['a heavy verb', { ...neutral, trancher: 1.2, retenir: 0.8 }, null, false, ['p', 'r', 'd']],
  ['a full deck', { ...neutral, trancher: 1.2, retenir: 0.8 }, 2, false, ['p', 'r']],
  ['a full deck of heavier cards', neutral, 2, false, null],
])(
  'a late card with %s never goes before the one on screen',
  (_case, weights, cap, isNeutral, kinds) => {
    // Index 0 means that the first card is on screen, so 'p' stays in front in each deck. In the
    // third row the rule takes the place of the lighter due card; in the last the deck is full and
    // none is lighter, so null is expected.
    const deck = withLateCard([past('a'), due('b')], rule, { weights, cap, isNeutral, index: 0 });
    expect(
      deck?.map(({ kind }) => ({ 'past-self': 'p', 'srs-due': 'd' })[kind as string] ?? 'r') ??
        null,
    ).toEqual(kinds);
  },
);

test('what was done today counts tomorrow, once', () => {
  const event = (e: string, at: number, p = {}) => ({ e, at, p });
  // The repeated view adds nothing, and the skip after 'open' does not undo it. The briefing has
  // no verb. The due card stays from 20 to 10,000, which is 9,980 ms and enough to count as read,
  // hence 0.3.
  const stats = summarizeRitualEvents(
    [
      event('card_view', 0, { kind: 'new-connection' }),
      event('card_view', 1, { kind: 'new-connection' }),
      event('card_action', 5, { kind: 'new-connection', action: 'open' }),
      event('card_action', 6, { kind: 'new-connection', action: 'skip' }),
      event('card_view', 10, { kind: 'briefing' }),
      event('card_view', 20, { kind: 'srs-due' }),
      event('ritual_close', 10_000),
    ],
    null,
  );
  expect(stats).toEqual({
    relier: { views: 1, signal: 1, engaged: 1, dismissed: 0 },
    retenir: { views: 1, signal: 0.3, engaged: 0, dismissed: 0 },
  });
  const profile = recordRitualDay(parseRitualProfile(null), '2026-03-13', stats, 5);
  // The day is not over yet, so the very same object must come back.
  expect(applyPendingDays(profile, '2026-03-13')).toBe(profile);
  const next = applyPendingDays(profile, '2026-03-14');
  // Trend 0.3 * 0.5 = 0.15, times the rate 0.15. The pull is 0 because the weight still equals its
  // prior.
  expect(next.weights.auto.relier).toBeCloseTo(Math.exp(0.0225));
  expect(next).toMatchObject({ pending: [], lastAppliedDay: '2026-03-13' });
  // No day is left waiting, so a later day brings no second step.
  expect(applyPendingDays(next, '2026-03-15')).toBe(next);
});

test('a card says what the profile has to do with it', () => {
  const context: WhyContext = {
    weights: { ...neutral, explorer: 2 },
    weightsMode: 'manual',
    prior: neutral,
    interview: null,
    stats: parseRitualProfile(null).stats,
    prefer: ['Travail/Clients'],
  };
  // Explorer at 2 among four weights of 1 is 2 / 2^(1/5), about 1.74 times the mean, which passes
  // the bound for 'more'.
  expect(ritualProfileWhy(past('a'), context)?.key).toBe('ritual.why.profile.manualMore');
  const auto = { ...context, weightsMode: 'auto' } as const;
  // The weight is as high as before, but without views or an interview there is nothing to explain
  // it by.
  expect(ritualProfileWhy(past('a'), auto)).toBeNull();
  const why = ritualProfileWhy(past('Travail/Clients/a.md'), auto);
  // The text gets the last part of the folder's path, not the whole path.
  expect(why?.params).toEqual({ domain: 'Clients' });
});
