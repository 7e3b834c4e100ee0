// What of all signals finds a place in the morning page.

const DAY_MS = 24 * 60 * 60 * 1000;
const MOST = { tensions: 5, flashcards: 5, connections: 5, ingested: 5, cards: 4 };

/** What could come back into view, by its kind; an empty card says that there is nothing of it. */
export type ResurfaceCard =
  | { kind: string; empty: true }
  | { kind: 'past-self'; empty: false; notePath: string; noteTitle: string }
  | { kind: 'tension'; empty: false; aPath: string; bPath: string }
  | { kind: 'srs-due'; empty: false; nodeId: string; question: string; daysOverdue: number }
  | { kind: 'new-connection'; empty: false; fromPath: string; toPath: string; score: number }
  | { kind: 'blindspot'; empty: false; cluster: string; daysSince: number };

export interface DigestTension {
  aPath: string;
  bPath: string;
  reason: string;
}

export interface Flashcard {
  id: string;
  question: string;
  /** Milliseconds since the epoch. */
  nextReviewAt?: number;
}

export interface Connection {
  fromPath: string;
  toPath: string;
  score: number;
}

export interface IngestedNote {
  path: string;
  title: string;
  /** Milliseconds since the epoch. */
  ingestedAt: number;
}

export interface RoutineCard {
  slug: string;
  title: string;
  trigger: string;
}

export interface DigestSignals {
  resurface: readonly ResurfaceCard[];
  tensions: readonly DigestTension[];
  flashcards: readonly Flashcard[];
  links: readonly Connection[];
  ingested: readonly IngestedNote[];
  cards: readonly RoutineCard[];
  now: number;
}

export type OfflineSections = ReturnType<typeof selectDigestItems>;

export function selectDigestItems(signals: DigestSignals) {
  const { resurface, tensions, flashcards, links, ingested, cards, now } = signals;
  const dueAt = ({ nextReviewAt = Number.POSITIVE_INFINITY }: Flashcard) => nextReviewAt;
  return {
    resurface,
    tensions: tensions.slice(0, MOST.tensions),
    flashcardsDue: flashcards
      .filter((card) => dueAt(card) <= now)
      .sort((a, b) => dueAt(a) - dueAt(b))
      .slice(0, MOST.flashcards),
    newConnections: links.toSorted((a, b) => b.score - a.score).slice(0, MOST.connections),
    ingestedYesterday: ingested
      .filter(({ ingestedAt }) => ingestedAt >= now - DAY_MS && ingestedAt <= now)
      .slice(0, MOST.ingested),
    cardsToRun: cards.slice(0, MOST.cards),
  };
}

/** The cards that are due, as flashcards. */
export function flashcardsAmong(cards: readonly ResurfaceCard[], now: number): Flashcard[] {
  return cards.flatMap((card) =>
    !card.empty && card.kind === 'srs-due'
      ? {
          id: card.nodeId,
          question: card.question,
          nextReviewAt: now - card.daysOverdue * DAY_MS,
        }
      : [],
  );
}

export function connectionsAmong(cards: readonly ResurfaceCard[]): Connection[] {
  return cards.flatMap((card) => (!card.empty && card.kind === 'new-connection' ? card : []));
}
