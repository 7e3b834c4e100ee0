// The ritual while it is played: its cards, how far one has come, and what was done on the way.

import { localDateIso } from '#base/common/local-date.ts';
import {
  type CardKind,
  type FullCard,
  type LateCard,
  type ResurfaceCard,
  ritualCardKey,
} from '../../common/resurface/ritual-cards.ts';
import { type DayRitualProfile, insertLateCard } from '../profile.ts';
import { noStats, type RitualSession } from './saved.ts';
import { counterOf } from './targets.ts';

/** What was decided on a card lies on the card itself. */
export interface PlayedRitual extends Readonly<Omit<RitualSession, 'dateKey' | 'elapsedMs'>> {
  /** When it would have begun without a break, in milliseconds since the epoch. */
  readonly startedAt: number;
  /** Absent until the cards are picked. */
  readonly profile?: DayRitualProfile;
}

/** An answer is graded, or a decision written, while the window may close and open again. */
const KINDS_AT_WORK: readonly CardKind[] = [
  'recall',
  'identity',
  'memory-rule',
  'action-queue',
  'ext-task',
];

/** Its cards are still to be picked. */
export function newRitual(startedAt: number, daysSinceLastResurface: number): PlayedRitual {
  return { cards: [], idx: 0, stats: noStats(), daysSinceLastResurface, startedAt };
}

/** Cards of `before`, the ritual that the window showed last, go on themselves: what is under way finds them. */
export function resumedRitual(
  before: PlayedRitual,
  { cards: kept, idx, stats, phase, daysSinceLastResurface, elapsedMs }: RitualSession,
  profile: DayRitualProfile,
  now: number,
): PlayedRitual {
  const startedAt = now - elapsedMs;
  const atWork = before.cards.filter(({ kind }) => KINDS_AT_WORK.includes(kind));
  const known = new Map(atWork.map((card) => [ritualCardKey(card), card]));
  const cards = kept.map((card) => known.get(ritualCardKey(card)) ?? card);
  return { cards, idx, stats, phase, daysSinceLastResurface, startedAt, profile };
}

/** What is kept of it, so that it can go on later today. */
export function sessionOf(ritual: PlayedRitual, now: Date): RitualSession {
  const { cards, idx, stats, phase, daysSinceLastResurface, startedAt } = ritual;
  const elapsedMs = Math.max(0, now.getTime() - startedAt);
  const dateKey = localDateIso(now);
  return { dateKey, cards, idx, stats, phase, elapsedMs, daysSinceLastResurface };
}

/** Undefined when all are done, and when there is none. */
export function currentCard({ cards, idx }: PlayedRitual): ResurfaceCard | undefined {
  return cards[idx];
}

export function isPlayedOut({ cards, idx }: PlayedRitual): boolean {
  return cards.length > 0 && idx >= cards.length;
}

/** The card on screen is done or passed; `toEnd` passes all that follow, too. */
export function withNextCard(ritual: PlayedRitual, toEnd = false): PlayedRitual {
  const { cards, idx } = ritual;
  return { ...ritual, idx: toEnd ? cards.length : Math.min(idx + 1, cards.length) };
}

/** What was done with `card` stands in the account at the end. */
export function withCredit(ritual: PlayedRitual, card: FullCard): PlayedRitual {
  const counter = counterOf(card);
  if (!counter) return ritual;
  const { stats } = ritual;
  return { ...ritual, stats: { ...stats, [counter]: stats[counter] + 1 } };
}

/**
 * With a card that took its time: behind the one on screen, and once of each kind. What waited already
 * also ends an empty ritual. Null when there is no place for it.
 */
export function withArrival(ritual: PlayedRitual, card: LateCard): PlayedRitual | null {
  const { cards, idx, profile } = ritual;
  const isEmpty = cards.length === 0;
  const hasPlace = isEmpty ? hasWaited(card) : !isPlayedOut(ritual);
  if (!profile || !hasPlace || cards.some(({ kind }) => kind === card.kind)) return null;
  const next = insertLateCard(profile, cards, card, isEmpty ? -1 : idx);
  return next && { ...ritual, cards: next };
}

function hasWaited(card: LateCard): boolean {
  return (
    card.kind === 'review-due' ||
    card.kind === 'ext-task' ||
    (card.kind === 'identity' && card.coldStart)
  );
}
