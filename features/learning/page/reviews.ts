// Opens the flashcards, wherever one is in the page: the hub shell answers these requests.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { type PageEvents, tellPage } from '#base/page/page-events.ts';
import { firstDueDeckId } from '../common/queue.ts';
import { quizDecksOf } from '../common/quiz/deck.ts';
import { listFlashcardDecks } from './decks.ts';
import { syncQuizDeck } from './quiz/decks.ts';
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

/** Begins with the first quiz of a note that can be played. */
export async function takeQuizOf(
  path: string,
): Promise<'ok' | 'not-found' | 'no-quiz' | 'unavailable'> {
  const readSafe = getOrvane()?.vault?.readSafe;
  if (!readSafe) return 'unavailable';
  const text = await readSafe(path);
  if (text === null) return 'not-found';
  const [deck] = quizDecksOf(text, path);
  if (!deck) return 'no-quiz';
  if (!syncQuizDeck(deck)) return 'unavailable';
  fireSrOpen({ deckId: deck.deckId, mode: 'quiz' });
  return 'ok';
}

/** The same for somebody who asked for it by name, and hears when there is none. */
export async function openQuizOf(path: string): Promise<void> {
  const answer = await takeQuizOf(path);
  if (answer === 'no-quiz') {
    eventBus.emit('toast:info', {
      message: translate('quiz.none'),
      sub: translate('quiz.none.sub'),
    });
  } else if (answer !== 'ok') {
    eventBus.emit('toast:error', { message: translate('quiz.card.syncFailed') });
  }
}
