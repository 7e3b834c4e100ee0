// Opens the flashcards, wherever one is in the page: the hub shell answers these requests.

import { type PageEvents, tellPage } from '#base/page/page-events.ts';
import { readStoredJson } from '#base/page/storage/index.ts';

export type ReviewRequest = NonNullable<PageEvents['orvane:sr-open']>;

/** Without a request the reviewer opens on its home view. */
export function fireSrOpen(request?: ReviewRequest): void {
  tellPage('orvane:sr-open', request);
}

function openSrReviewer(deckId: string, mode: 'review' | 'quiz'): void {
  fireSrOpen({ deckId, mode });
}

/** Opens the deck with the most cards due; false when nothing is due. */
export function openDueReview(now = Date.now()): boolean {
  const records = readStoredJson<Record<string, { next_review?: number }>>('SR', {});
  const due = new Map<string, number>();
  for (const [key, record] of Object.entries(records)) {
    const deckId = /^flashcard:(.+):\d+$/.exec(key)?.[1];
    if (!deckId || !record?.next_review || record.next_review > now) continue;
    due.set(deckId, (due.get(deckId) ?? 0) + 1);
  }
  const { decks = {} } = readStoredJson<{ decks?: object }>('FLASHCARD_DECKS', {});
  const [first] = [...due]
    .filter(([deckId]) => Object.hasOwn(decks, deckId))
    .sort(([, a], [, b]) => b - a);
  if (!first) return false;
  openSrReviewer(first[0], 'review');
  return true;
}

export interface QuizStart<Deck extends { deckId: string }> {
  readNote(path: string): Promise<string | null>;
  noteTitle(path: string): string;
  /** The first quiz of a note that makes a deck. */
  firstDeck(text: string, path: string, title: string): Deck | null;
  /** False when the deck could not be stored. */
  syncDeck(deck: Deck): boolean;
  runQuiz(deckId: string): void;
}

export async function startQuizFromNote<Deck extends { deckId: string }>(
  path: string,
  { readNote, noteTitle, firstDeck, syncDeck, runQuiz }: QuizStart<Deck>,
): Promise<'ok' | 'not-found' | 'no-quiz' | 'unavailable'> {
  const text = await readNote(path);
  if (text === null) return 'not-found';
  const deck = firstDeck(text, path, noteTitle(path));
  if (!deck) return 'no-quiz';
  if (!syncDeck(deck)) return 'unavailable';
  runQuiz(deck.deckId);
  return 'ok';
}
