// Makes the demo universe look lived in: a few tensions, a deck, reviews that are due. What the
// user has is never changed, so the seed can be sown at every start.

import { listOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { pageIsFree } from '#base/ui/overlays.ts';
import { mergeContradictionPairs, type TensionRecord } from '#vault/common/tensions.ts';
import { getDemoStatus } from '#vault/page/demo-status.ts';
import { readContradictionList, saveContradictions } from '#vault/page/tensions.ts';

export interface SeedCard {
  front: string;
  back: string;
  tag?: string;
  source?: string;
}

export interface SeedDeck {
  deckId: string;
  deckTitle: string;
  cards: SeedCard[];
}

/** One card's place in the spaced repetition, by its key. */
export type SrRecords = Record<string, Record<string, unknown>>;

export interface DemoSeedStore {
  loadTensions(): unknown;
  saveTensions(tensions: TensionRecord[]): void;
  hasDeck(id: string): boolean;
  createDeck(deck: SeedDeck): void;
  getSR(): SrRecords | null;
  setSR(records: SrRecords): void;
}

export interface DemoSeedResult {
  tensionsAdded: number;
  deckAdded: boolean;
  srAdded: number;
}

const SR_NUMBERS = ['ease', 'interval', 'reps', 'lapses', 'last_review', 'next_review'] as const;

/** Entries of the seed that make no sense are left out, one by one. */
export function applyDemoSeed(seed: unknown, store: DemoSeedStore): DemoSeedResult {
  const { tensions, deck, sr } = (seed ?? {}) as Record<string, unknown>;
  return {
    tensionsAdded: sowTensions(listOf(tensions), store),
    deckAdded: sowDeck(deck, store),
    srAdded: sowReviews(listOf(sr), store),
  };
}

/** Sows the universe that is open and opens the ritual, if it is the demo. `loadRitual` answers what opens it. */
export async function startDemoUniverse(
  store: DemoSeedStore,
  loadRitual: () => Promise<() => void>,
) {
  const status = await getDemoStatus();
  if (!status.isDemo) return;
  try {
    if (status.seed) applyDemoSeed(status.seed, store);
  } catch (error) {
    console.warn('[demo] applyDemoSeed', error);
  }
  const openRitual = await loadRitual();
  await pageIsFree();
  openRitual();
}

/**
 * The page's own store; `state` holds the copy of the reviews that the page works with. Without
 * `decks` none is made.
 */
export function createDemoSeedStore(
  state: { palaceSR?: SrRecords } | null = null,
  decks?: { get(id: string): unknown; create(deck: SeedDeck): unknown },
): DemoSeedStore {
  return {
    loadTensions: () => readContradictionList(),
    saveTensions: saveContradictions,
    hasDeck: (id) => !decks || Boolean(decks.get(id)),
    createDeck: (deck) => void decks?.create(deck),
    getSR: () => state?.palaceSR ?? readStoredJson<SrRecords | null>('SR', null),
    setSR(records) {
      writeStoredJson('SR', records);
      if (state) state.palaceSR = records;
    },
  };
}

function sowTensions(seed: unknown[], store: DemoSeedStore): number {
  const stored = listOf(store.loadTensions()) as TensionRecord[];
  const fresh = seed.filter(isSeedTension).map(({ a, b, reason, detectedAt }) => ({
    a,
    b,
    reason,
    detectedAt,
    resolved: false,
  }));
  const merged = mergeContradictionPairs(stored, fresh);
  if (merged.length > stored.length) store.saveTensions(merged);
  return merged.length - stored.length;
}

function sowDeck(seed: unknown, store: DemoSeedStore): boolean {
  const { id, title, cards } = (seed ?? {}) as { id?: unknown; title?: string; cards?: unknown };
  if (typeof id !== 'string' || !Array.isArray(cards) || store.hasDeck(id)) return false;
  store.createDeck({
    deckId: id,
    deckTitle: title ?? '',
    cards: cards.map(({ front, back, tag, source }: SeedCard) => ({
      front,
      back,
      ...(tag && { tag }),
      ...(source && { source }),
    })),
  });
  return true;
}

function sowReviews(seed: unknown[], store: DemoSeedStore): number {
  const current = store.getSR() ?? {};
  const added = new Map<string, Record<string, unknown>>();
  for (const entry of seed) {
    const { key, record } = (entry ?? {}) as { key?: unknown; record?: Record<string, unknown> };
    if (typeof key !== 'string' || Object.hasOwn(current, key) || added.has(key)) continue;
    if (SR_NUMBERS.every((name) => Number.isFinite(record?.[name]))) added.set(key, { ...record });
  }
  if (added.size > 0) store.setSR({ ...current, ...Object.fromEntries(added) });
  return added.size;
}

function isSeedTension(value: unknown): value is TensionRecord {
  const { a, b, reason, detectedAt } = (value ?? {}) as Partial<TensionRecord>;
  if (typeof a !== 'string' || typeof b !== 'string' || typeof reason !== 'string') return false;
  return a !== '' && a < b && Number.isFinite(detectedAt);
}
