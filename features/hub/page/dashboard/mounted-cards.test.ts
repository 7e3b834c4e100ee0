/*
 * Mounts real cards in a body outside the document, changes the data beneath them and checks the
 * text that they then show. The tests never ask a card to refresh: the change has to reach it
 * through the saving functions, the events or the clock. Reading is asynchronous, so most checks
 * poll. Each test ends with `destroy`, which stops the timers and subscriptions of its cards, and
 * stubs or fake timers set globally are put back by `onTestFinished`, even when a check fails.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  type ChatHost,
  createChatController,
} from '#features/assistant/page/controller/controller.ts';
import { upsertGeneratedDeck } from '#features/learning/page/decks.ts';
import { saveReviews } from '#features/learning/page/schedule.ts';
import { buildNoteIndexManifest } from '#vault/common/note-index/model.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';
import { invalidateVaultConventions } from '#vault/page/conventions.ts';
import type { VaultIndexService } from '#vault/page/note-index/service.ts';
import { setNoteIndexService } from '#vault/page/note-index/slot.ts';
import { saveContradictions } from '#vault/page/tensions.ts';
import type { HubOptions } from '../options.ts';
import { createMountedCards } from './mounted-cards.ts';

// The same pair is saved twice and differs only in `resolved`, so the text can vanish for no other
// reason than the settling.
test('a tension that was settled leaves the home page at once', async () => {
  const found = { a: 'Thé.md', b: 'Café.md', reason: 'Le réveil', detectedAt: 1 };
  saveContradictions([{ ...found, resolved: false } as TensionRecord]);
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  // Without this, `mount` would only mark the card as old and read nothing.
  cards.watch(true);
  cards.mount('tensions', body);
  // Waiting for the text first matters: on a body still empty, the later `not.toContain` would
  // pass without proving anything.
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
  // The card must have read the empty state before the deck is made. Otherwise its first read
  // could already find the deck, and the test would pass without any news reaching it.
  await expect.poll(() => body.textContent).toContain('Aucun paquet');
  const card = { front: 'Thé vert ?', back: '80 °C' };
  upsertGeneratedDeck({ deckId: 'tea', deckTitle: 'Thé', cards: [card] });
  await expect.poll(() => body.textContent).not.toContain('Aucun paquet');
  cards.destroy();
});

test('a flashcard that comes back in ten minutes is told of then', async () => {
  // Has to come before the cards are made, because they take the time and set their minute timer
  // from these. `Date` is faked along with the timers so that both move together.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  upsertGeneratedDeck({
    deckId: 'mate',
    deckTitle: 'Maté',
    cards: [{ front: 'Eau ?', back: '70 °C' }],
  });
  const learnt = { ease: 2.5, interval: 0, reps: 0, lapses: 0, state: 'learning' } as const;
  // The key joins the deck's id and the card's place in it, here the first. The card is due 600
  // seconds from now.
  saveReviews({ 'flashcard:mate:0': { ...learnt, next_review: Date.now() + 600_000 } });
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('flashcards', body);
  // After 60 seconds the card still has 540 to wait. The next step brings the clock to 660, a full
  // minute past the due time, so at least one minute tick falls after it wherever in the minute
  // the test began.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(body.textContent).not.toContain('à revoir');
  await vi.advanceTimersByTimeAsync(600_000);
  expect(body.textContent).toContain('à revoir');
  cards.destroy();
});

test('a conversation stands on the home page once it is saved', async () => {
  const chats: object[] = [];
  globalThis.orvane = {
    kivoChats: {
      // Hands out the very array that `save` pushes to, so a later read finds the new
      // conversation.
      list: async () => ({ ok: true, chats }),
      async save({ filename }: { filename: string }) {
        chats.push({ filename, title: 'Le thé', updatedAt: Date.now() });
        return { ok: true };
      },
    },
  } as unknown as typeof globalThis.orvane;
  onTestFinished(() => void (globalThis.orvane = undefined));
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('chats', body);
  await expect.poll(() => body.textContent?.trim()).toBeTruthy(); // without any
  // An empty host is enough, as nothing but `save` is called on the controller.
  const controller = createChatController({} as ChatHost);
  // The title looked for below comes from the stub, not from this empty markdown.
  await controller.save({ filename: 'a.md', markdown: '', seen: null });
  await expect.poll(() => body.textContent).toContain('Le thé');
  cards.destroy();
});

// Three kinds of markup must go: the checkbox, the link, of which only the words after the bar
// remain, and the asterisks inside those words. `toBe` lets no leftover through.
test('what comes next in a project reads without its markup', async () => {
  const path = 'Projets/Four/Four.md';
  const manifest = buildNoteIndexManifest([{ path, content: '', mtime: 1 }]);
  setNoteIndexService({ getManifest: () => manifest } as unknown as VaultIndexService);
  const vault = {
    listNotes: async () => [{ path, isDir: false }],
    // Answers the same task for whatever path is asked.
    readSafe: async () => '- [ ] Relire [[Local|le **bail**]]',
  };
  globalThis.orvane = { vault } as unknown as typeof globalThis.orvane;
  onTestFinished(() => void (globalThis.orvane = undefined));
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('projects', body);
  await expect.poll(() => body.querySelector('small')?.textContent).toBe('Relire le bail');
  cards.destroy();
});

// `Livres` is named as the folder for books and holds one folder, `Walden`; any other folder is
// empty.
test('one source is told of as one', async () => {
  const book = { name: 'Walden', path: 'Livres/Walden', isDir: true };
  const vault = {
    listNotes: async (folder: string) => (folder === 'Livres' ? [book] : []),
    readSafe: async () => '{"corpusFolders":{"book":"Livres"}}',
  };
  globalThis.orvane = { vault } as unknown as typeof globalThis.orvane;
  onTestFinished(() => void (globalThis.orvane = undefined));
  // Follows the stub, so that the conventions are read anew from its `corpusFolders`.
  invalidateVaultConventions();
  const body = document.createElement('div');
  const cards = createMountedCards({ nodes: [] } as unknown as HubOptions);
  cards.watch(true);
  cards.mount('biblio', body);
  // The `\b` is what refuses the plural: in "1 sources" no word ends after the "e".
  await expect.poll(() => body.textContent).toMatch(/1\s*source\b/);
  cards.destroy();
});
