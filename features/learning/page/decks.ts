// The flashcards of the universe, by deck.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { McqAnswer } from '../common/quiz.ts';

export interface Flashcard {
  /** Also the key of what is known of its reviews. */
  id: string;
  front: string;
  back: string;
  /** The deck's title. */
  deck: string;
  index: number;
  tag?: string;
  source?: string;
  kind?: 'mcq';
  mcq?: McqAnswer;
}

export interface FlashcardDeck {
  notebookId: string;
  notebookTitle: string;
  project: string;
  cards: Flashcard[];
  /** Milliseconds since the epoch, of the last change. */
  importedAt: number;
  /** Where a multiple-choice deck comes from. */
  quizSource?: string;
}

export interface FlashcardDeckStore {
  decks: Record<string, FlashcardDeck>;
}

export function getFlashcardDeckStore(): FlashcardDeckStore {
  const stored = readStoredJson<FlashcardDeckStore | null>('FLASHCARD_DECKS', null);
  return stored?.decks ? stored : { decks: {} };
}

export function saveFlashcardDeckStore(store: FlashcardDeckStore): void {
  writeStoredJson('FLASHCARD_DECKS', store);
}

/** Newest first. */
export function listFlashcardDecks(): FlashcardDeck[] {
  return Object.values(getFlashcardDeckStore().decks).sort((a, b) => b.importedAt - a.importedAt);
}

export function getFlashcardDeck(id: string): FlashcardDeck | null {
  const { decks } = getFlashcardDeckStore();
  return Object.hasOwn(decks, id) ? decks[id]! : null;
}

export function allFlashcardCards(): Flashcard[] {
  return Object.values(getFlashcardDeckStore().decks).flatMap(({ cards }) => cards);
}
