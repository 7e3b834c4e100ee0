// What note cards add to the plain search. A card describes one text: as soon as its note says
// something else, it counts no more.

import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import { normalizedNoteBody } from '#vault/common/header/body.ts';
import type { FicheContext } from '../fiches/store.ts';
import { createPostings } from '../postings.ts';
import { createVocabulary } from '../vocabulary.ts';
import { countPlainWords } from './plain-words.ts';

/** A talkative card must not outweigh the note's own text. */
const MOST_COUNTED = 2;

export interface CardWords {
  /** Puts a card in the place of the one that its note had. */
  set(card: FicheContext): void;
  /** To be called with what a note says now. True when its card begins or ceases to count. */
  heed(path: string, noteText: string): boolean;
  /** What is added to the score of each note. */
  scores(words: readonly string[]): ReadonlyMap<string, number>;
}

export function createCardWords(cards: readonly FicheContext[] = []): CardWords {
  const vocabulary = createVocabulary();
  const postings = createPostings();
  /** By their places in the postings. */
  const filed: { path: string; hash: string; counts: boolean }[] = [];
  const places = new Map<string, number>();

  function set({ path, hash, text }: FicheContext): void {
    const former = filed[places.get(path) ?? -1];
    if (former) former.counts = false;
    const place = filed.push({ path, hash, counts: true }) - 1;
    places.set(path, place);
    for (const [word, count] of countPlainWords(text)) {
      postings.add(vocabulary.numberOf(word), place, Math.min(count, MOST_COUNTED));
    }
  }

  for (const card of cards) set(card);
  return {
    set,
    heed(path, noteText) {
      const card = filed[places.get(path) ?? -1];
      if (!card) return false;
      const { counts } = card;
      card.counts = textFingerprint(normalizedNoteBody(noteText)) === card.hash;
      return card.counts !== counts;
    },
    scores(words) {
      const scores = new Map<string, number>();
      for (const word of words) {
        const term = vocabulary.find(word);
        if (term === undefined) continue;
        postings.visit(term, (place, count) => {
          const { path, counts } = filed[place]!;
          if (counts) scores.set(path, (scores.get(path) ?? 0) + count);
        });
      }
      return scores;
    },
  };
}
