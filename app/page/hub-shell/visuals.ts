// Drawings, and the flashcards that are made of them.

import {
  getFlashcardDeck,
  listFlashcardDecks,
  upsertGeneratedDeck,
} from '#features/learning/page/decks.ts';
import type { NoteNode } from '#features/notes/page/note/note-lists.ts';
import { setupVisuals, type VisualsOptions } from '#features/visuals/page/setup.ts';

export function joinVisuals(
  nodes: Map<string, NoteNode>,
  learnNotes: VisualsOptions['learnNotes'],
  holdForRelocate: VisualsOptions['holdForRelocate'],
) {
  return setupVisuals({
    nodes,
    learnNotes,
    holdForRelocate,
    forgetNote: (path) => nodes.delete(path),
    flashcards: {
      getDeck: getFlashcardDeck,
      listDeckIds: () => listFlashcardDecks().map(({ notebookId }) => notebookId),
      upsertGeneratedDeck,
    },
  });
}
