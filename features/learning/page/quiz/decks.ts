// The deck that belongs to a quiz: stored before its cards are reviewed.

import type { QuizDeck } from '../../common/quiz/deck.ts';
import { mcqAnswerText } from '../../common/quiz/marks.ts';
import { changeStoredDecks, type Flashcard } from '../decks.ts';
import { createListeners } from '../listeners.ts';

const listeners = createListeners<void>('quiz');

/** Tells of every quiz whose cards were stored. Answers what unsubscribes. */
export const onQuizStored = listeners.add;

/** False when the deck could not be stored. */
export function syncQuizDeck(deck: QuizDeck, now = Date.now()): boolean {
  const { deckId, deckTitle, source } = deck;
  const isStored = changeStoredDecks((decks) => {
    decks[deckId] = {
      notebookId: deckId,
      notebookTitle: deckTitle,
      project: deckTitle,
      cards: cardsOf(deck),
      importedAt: now,
      quizSource: source,
    };
  });
  if (isStored) listeners.tell();
  else console.error('[quiz] deck sync failed', deckId);
  return isStored;
}

function cardsOf({ cards, deckTitle, source }: QuizDeck): Flashcard[] {
  return cards.map(({ id, question, mcq }, index) => ({
    id,
    front: question,
    back: mcqAnswerText(mcq),
    deck: deckTitle,
    index,
    source,
    kind: 'mcq',
    mcq,
  }));
}
