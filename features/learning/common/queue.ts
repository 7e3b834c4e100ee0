// In which order cards are reviewed, and which decks ask for it.

import { DAY_MS } from './rules.ts';

const SR_CARD_PREFIX = 'flashcard:';
/** Unseen cards in one review, unless asked otherwise. */
export const NEW_CARD_LIMIT = 7;
/** A forgotten card comes back after so many others. */
const LAPSE_REQUEUE_OFFSET = 2;
const NEGLECTED_DAYS = 14;

export interface QueueItem<Card> {
  card: Card;
  dueAt: number;
  isNew: boolean;
}

export interface DeckStats {
  due: number;
  unseen: number;
  /** 0 when never reviewed. */
  lastReviewedAt: number;
  daysSinceLastReview: number;
}

/** The key of a card's record. */
function srCardKey({ id }: { id: string }): string {
  return SR_CARD_PREFIX + id;
}

/** Takes the graded card from the head of the queue; one that is still being learnt comes back. */
export function requeueAfterGrade<Card>(
  queue: QueueItem<Card>[],
  record: { state?: string; next_review?: number } | undefined,
  { wasLapse = false }: { wasLapse?: boolean } = {},
): QueueItem<Card>[] {
  const head = queue.shift();
  const dueAt = record?.next_review;
  if (!head || record?.state !== 'learning' || !dueAt) return queue;
  const later = queue.findIndex((item) => item.dueAt > dueAt);
  const place = wasLapse ? LAPSE_REQUEUE_OFFSET : later === -1 ? queue.length : later;
  queue.splice(place, 0, { card: head.card, dueAt, isNew: false });
  return queue;
}

export function deckNeedsReview({ due, daysSinceLastReview }: DeckStats): boolean {
  return Number.isFinite(daysSinceLastReview) && daysSinceLastReview >= 1 && due > 0;
}

export function deckBucket(
  { importedAt }: { importedAt: number },
  { due, unseen, lastReviewedAt, daysSinceLastReview }: DeckStats,
  now: number,
): 'today' | 'neglected' | 'recent' {
  if (due > 0 || unseen > 0) return 'today';
  const days = lastReviewedAt ? daysSinceLastReview : Math.max(0, now - importedAt) / DAY_MS;
  return days >= NEGLECTED_DAYS ? 'neglected' : 'recent';
}

export interface ReviewRecord {
  next_review?: number;
  last_review?: number;
}

interface ReviewedDeck {
  notebookId: string;
  importedAt: number;
  cards: readonly { id: string }[];
}

/** `records` by card key, as the reviews left them. */
export function deckStats(
  { cards }: Pick<ReviewedDeck, 'cards'>,
  records: ReadonlyMap<string, ReviewRecord>,
  now: number,
): DeckStats {
  const seen = cards.flatMap((card) => records.get(srCardKey(card)) ?? []);
  const lastReviewedAt = Math.max(0, ...seen.map(({ last_review: last = 0 }) => last));
  return {
    due: seen.filter(({ next_review: next = 0 }) => next <= now).length,
    unseen: cards.length - seen.length,
    lastReviewedAt,
    daysSinceLastReview: lastReviewedAt
      ? Math.max(0, (now - lastReviewedAt) / DAY_MS)
      : Number.POSITIVE_INFINITY,
  };
}

/** The deck with the most to do today, the newest of equals; null when there is none. */
export function firstDueDeckId(
  decks: readonly ReviewedDeck[],
  records: ReadonlyMap<string, ReviewRecord>,
  now: number,
): string | null {
  const waiting = decks
    .map((deck) => ({ deck, stats: deckStats(deck, records, now) }))
    .filter(({ deck, stats }) => deckBucket(deck, stats, now) === 'today')
    .map(({ deck, stats }) => ({ deck, count: stats.due + stats.unseen }))
    .sort((a, b) => b.count - a.count || b.deck.importedAt - a.deck.importedAt);
  return waiting[0]?.deck.notebookId ?? null;
}
