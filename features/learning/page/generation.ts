// Cards that a model makes from notes: a few for each, asked about what the note says best.

import { clampInt } from '#base/common/clamp-int.ts';
import { mapWithConcurrency } from '#base/common/concurrency.ts';
import type { Language } from '#contract/texts/languages.ts';
import { assertWritten } from '#features/models/page/client.ts';
import {
  consumesRole,
  provenanceBody,
  provenanceFrontmatter,
  resolveRole,
} from '#vault/common/header/provenance.ts';
import { type FlashcardNote, flashcardPrompt, parseFlashcardReply } from '../common/passages.ts';
import type { CardDraft } from './decks.ts';

const FLASHCARD_BATCH_CONCURRENCY = 4;
const CARDS_PER_NOTE = 3;
const MOST_CARDS = 20;

export interface CardModel {
  /** Rejects when nobody answers. */
  complete(prompt: { system: string; user: string }): Promise<string>;
  onError?(error: unknown): void;
}

export interface CardOptions {
  /** Cards of one note at most, from 1 to 20. Defaults to 3. */
  max?: number;
  /** Defaults to French. */
  lang?: Language;
}

export interface BatchOptions extends CardOptions {
  concurrency?: number;
  onProgress?(done: number, total: number): void;
}

/** None for notes that are no thoughts or resources, and none when the model fails. Never rejects. */
export async function generateFlashcards(
  note: FlashcardNote,
  { complete, onError }: CardModel,
  { max, lang = 'fr' }: CardOptions = {},
): Promise<CardDraft[]> {
  const role = resolveRole(note.path, provenanceFrontmatter(note.content));
  if (!consumesRole('flashcards', role) || provenanceBody(note.content).trim() === '') return [];
  const most = clampInt(max, CARDS_PER_NOTE, 1, MOST_CARDS);
  try {
    const reply = await complete(flashcardPrompt(note, most, lang));
    assertWritten(reply);
    const cards = parseFlashcardReply(reply);
    const [tag, source] = [note.title.trim(), note.path.trim()];
    return cards
      .slice(0, most)
      .map((card) => ({ ...card, ...(tag && { tag }), ...(source && { source }) }));
  } catch (error) {
    onError?.(error);
    return [];
  }
}

/** In the order of the notes. */
export async function generateFlashcardsForNotes(
  notes: readonly FlashcardNote[],
  model: CardModel,
  { concurrency = FLASHCARD_BATCH_CONCURRENCY, onProgress, ...options }: BatchOptions = {},
): Promise<CardDraft[]> {
  let done = 0;
  const cards = await mapWithConcurrency(notes, concurrency, async (note) => {
    const made = await generateFlashcards(note, model, options);
    onProgress?.(++done, notes.length);
    return made;
  });
  return cards.flat();
}
