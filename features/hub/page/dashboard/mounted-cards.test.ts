import { expect, test } from 'vitest';
import { upsertGeneratedDeck } from '#features/learning/page/decks.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';
import { saveContradictions } from '#vault/page/tensions.ts';
import type { HubOptions } from '../options.ts';
import { createMountedCards } from './mounted-cards.ts';

test('a tension that was settled leaves the home page at once', async () => {
  const found = { a: 'Thé.md', b: 'Café.md', reason: 'Le réveil', detectedAt: 1 };
  saveContradictions([{ ...found, resolved: false } as TensionRecord]);
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('tensions', body);
  await expect.poll(() => body.textContent).toContain('Thé');
  saveContradictions([{ ...found, resolved: true } as TensionRecord]);
  await expect.poll(() => body.textContent).not.toContain('Thé');
  cards.destroy();
});

test('new flashcards are told of on the home page at once', async () => {
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('flashcards', body);
  await expect.poll(() => body.textContent).toContain('Aucun paquet');
  const card = { front: 'Thé vert ?', back: '80 °C' };
  upsertGeneratedDeck({ deckId: 'tea', deckTitle: 'Thé', cards: [card] });
  await expect.poll(() => body.textContent).not.toContain('Aucun paquet');
  cards.destroy();
});
