// Cards for many notes at once: a few at a time, and a note that fails gives none.

import type { FlashcardNote } from '../common/passages.ts';
import type { Flashcard } from './decks.ts';

const FLASHCARD_BATCH_CONCURRENCY = 4;

export interface GenerationOptions {
  concurrency?: number;
  onProgress?(done: number, total: number): void;
}

/** In the order of the notes. */
export async function generateFlashcardsForNotes(
  notes: readonly FlashcardNote[],
  generate: (note: FlashcardNote) => Promise<Flashcard[]>,
  { concurrency = FLASHCARD_BATCH_CONCURRENCY, onProgress }: GenerationOptions = {},
): Promise<Flashcard[]> {
  const cards: Flashcard[][] = [];
  let next = 0;
  let done = 0;
  async function work(): Promise<void> {
    while (next < notes.length) {
      const index = next++;
      cards[index] = await generate(notes[index]!).catch(() => []);
      onProgress?.(++done, notes.length);
    }
  }
  await Promise.all(Array.from({ length: concurrency }, work));
  return cards.flat();
}
