// Cards for many notes at once: a few at a time, and a note that fails gives none.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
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
  let done = 0;
  const cards = await mapWithConcurrency(notes, concurrency, async (note) => {
    const made = await generate(note).catch(() => []);
    onProgress?.(++done, notes.length);
    return made;
  });
  return cards.flat();
}
