// The deck that belongs to a quiz: stored before its cards are reviewed.

import { type McqAnswer, mcqAnswerText } from '../common/quiz.ts';
import { type Flashcard, getFlashcardDeckStore, saveFlashcardDeckStore } from './decks.ts';

export interface QuizDeck {
  deckId: string;
  deckTitle: string;
  /** Path of the note that holds the quiz. */
  source: string;
  cards: readonly { id: string; question: string; mcq: McqAnswer }[];
}

/** False when the store does not hold exactly these cards afterwards. */
export function syncQuizDeck(deck: QuizDeck, now = Date.now()): boolean {
  const cards = cardsOf(deck);
  const { deckId, deckTitle, source } = deck;
  try {
    const store = getFlashcardDeckStore();
    store.decks[deckId] = {
      ...{ notebookId: deckId, notebookTitle: deckTitle, project: deckTitle },
      ...{ cards, importedAt: now, quizSource: source },
    };
    saveFlashcardDeckStore(store);
  } catch (error) {
    console.error('[quiz] deck sync failed', error);
  }
  const stored = getFlashcardDeckStore().decks[deckId]?.cards;
  return JSON.stringify(stored) === JSON.stringify(cards);
}

function cardsOf({ cards, deckTitle, source }: QuizDeck): Flashcard[] {
  return cards.map(({ id, question, mcq }, index) => ({
    ...{ id, front: question, back: mcqAnswerText(mcq), deck: deckTitle, index, source },
    ...{ kind: 'mcq', mcq },
  }));
}
