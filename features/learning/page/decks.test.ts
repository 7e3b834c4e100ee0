import { beforeEach, expect, test, vi } from 'vitest';
import { setActiveUniverseId, writeStoredJson } from '#base/page/storage/index.ts';
import {
  allFlashcardCards,
  getFlashcardDeck,
  listFlashcardDecks,
  upsertGeneratedDeck,
} from './decks.ts';

beforeEach(() => {
  localStorage.clear();
  setActiveUniverseId('u_test');
});

const card = (id: string) => ({ id, front: 'f', back: 'b', deck: 'D', index: 0 });

test('a damaged deck costs what is damaged, and a change keeps it for whoever mends it', () => {
  const damaged = { cards: [null, card('a'), { id: 'b' }], importedAt: 'yesterday' };
  writeStoredJson('FLASHCARD_DECKS', { decks: { none: null, damaged, listless: {} } });
  expect(allFlashcardCards()).toEqual([card('a')]);
  expect(getFlashcardDeck('none')).toBeNull();

  const cards = [{ front: 'Q', back: 'A', tag: 'Thé', source: '' }];
  const { deck } = upsertGeneratedDeck({ deckId: 'gen', deckTitle: 'Thé', cards });
  expect(deck.cards).toEqual([
    { id: 'gen:0', front: 'Q', back: 'A', deck: 'Thé', index: 0, tag: 'Thé' },
  ]);
  expect(listFlashcardDecks().map(({ notebookId }) => notebookId)).toEqual(['gen', 'damaged']);
  const stored = JSON.parse(localStorage.getItem('u_test:orvane.flashcards.decks.v1') as string);
  expect(stored.decks).toMatchObject({ none: null, damaged, listless: {} });
});

test('a full store makes room for cards by what can be worked out again', () => {
  localStorage.setItem('u_other:orvane.corpus-graph.cache.v1', 'x');
  const setItem = Storage.prototype.setItem;
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    if (localStorage.length > 0) throw new DOMException('full', 'QuotaExceededError');
    setItem.call(this, key, value);
  });
  upsertGeneratedDeck({ deckId: 'gen', deckTitle: 'D', cards: [{ front: 'Q', back: 'A' }] });
  vi.restoreAllMocks();
  expect(getFlashcardDeck('gen')?.cards).toHaveLength(1);
});
