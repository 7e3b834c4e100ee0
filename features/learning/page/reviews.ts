// Opens the flashcards, wherever one is in the page: the hub shell answers these requests.

import { type PageEvents, tellPage } from '#base/page/page-events.ts';
import { firstDueDeckId } from '../common/queue.ts';
import { listFlashcardDecks } from './decks.ts';
import { readReviews } from './schedule.ts';

export type ReviewRequest = NonNullable<PageEvents['orvane:sr-open']>;

/** Without a request the reviewer opens on its home view. */
export function fireSrOpen(request?: ReviewRequest): void {
  tellPage('orvane:sr-open', request);
}

/** Opens the deck with the most to do; false when nothing is due. */
export function openDueReview(): boolean {
  const deckId = firstDueDeckId(listFlashcardDecks(), readReviews(), Date.now());
  if (deckId === null) return false;
  fireSrOpen({ deckId, mode: 'review' });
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
