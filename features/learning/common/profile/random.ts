// Chance that is the same each time for the same seed: a day's deck and the options of a recall rest on
// it, so it must never change.

import { fnv1a32 } from '#base/common/fnv1a.ts';

/** Answers numbers from 0 to below 1. */
export function seededRandom(seed: string): () => number {
  let state = fnv1a32(seed);
  return () => {
    state = (state + 1831565813) >>> 0;
    let t = state;
    t = Math.imul(t ^ (t >>> 15), t | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
}
