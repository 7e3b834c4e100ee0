// Every run of eight words of a site, each filed once, so that private notes can be held against them.

import { joinBlocks, type WordNumbers } from './vocabulary.ts';

/** A private passage is told by so many words in a row. */
export const DISTINCT_WORDS = 8;

export interface WindowIndex {
  /** Windows are numbered below this. */
  readonly size: number;
  /** The number of the window that starts at `at`; -1 when the site has none such. */
  find(words: WordNumbers, at: number): number;
}

/** A place in a text whose eight words stand in the site. */
export interface Hit {
  at: number;
  window: number;
}

export function indexWindows(texts: readonly WordNumbers[]): WindowIndex {
  const all = joinBlocks(texts.filter(({ length }) => length >= DISTINCT_WORDS));
  // Each slot holds the place, from 1, where its window first stands; at least half of them stay empty.
  const slots = new Int32Array(2 ** Math.ceil(Math.log2(2 * all.length + 2)));

  function slotOf(words: WordNumbers, at: number): number {
    let slot = hashOf(words, at) & (slots.length - 1);
    while (slots[slot] !== 0 && !isSameWindow(all, slots[slot]! - 1, words, at)) {
      slot = (slot + 1) & (slots.length - 1);
    }
    return slot;
  }

  let start = 0;
  for (let end = 0; end < all.length; end++) {
    if (all[end] === 0) start = end + 1;
    const at = end + 1 - DISTINCT_WORDS;
    if (at < start) continue;
    const slot = slotOf(all, at);
    if (slots[slot] === 0) slots[slot] = at + 1;
  }
  return {
    size: all.length,
    find: (words, at) => (at + DISTINCT_WORDS > words.length ? -1 : slots[slotOf(words, at)]! - 1),
  };
}

export function hitsIn(words: WordNumbers, index: WindowIndex): Hit[] {
  const hits: Hit[] = [];
  for (let at = 0; at + DISTINCT_WORDS <= words.length; at++) {
    const window = index.find(words, at);
    if (window !== -1) hits.push({ at, window });
  }
  return hits;
}

function hashOf(words: WordNumbers, at: number): number {
  let hash = 0;
  for (let i = at; i < at + DISTINCT_WORDS; i++) {
    hash = Math.imul(hash ^ words[i]!, 0x9e3779b1);
    hash ^= hash >>> 15;
  }
  return hash;
}

function isSameWindow(a: WordNumbers, atA: number, b: WordNumbers, atB: number): boolean {
  for (let i = 0; i < DISTINCT_WORDS; i++) if (a[atA + i] !== b[atB + i]) return false;
  return true;
}
