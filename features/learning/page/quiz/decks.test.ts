import { afterEach, expect, test, vi } from 'vitest';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { syncQuizDeck } from './decks.ts';

afterEach(() => vi.restoreAllMocks());

const quiz = (question: string) => ({
  deckId: 'quiz',
  deckTitle: 'Thé',
  source: 'Thé.md',
  cards: [{ id: 'q1', question, mcq: { options: ['a', 'b'], correct: [0] } }],
});

test('a quiz that could not be stored is not taken for the older one of the same length', () => {
  setActiveUniverseId('u_test');
  expect(syncQuizDeck(quiz('old?'))).toBe(true);
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(syncQuizDeck(quiz('new?'))).toBe(false);
});
