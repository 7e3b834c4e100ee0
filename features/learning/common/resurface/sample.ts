// A few old notes of all ages: in a large vault, the oldest would otherwise never have a chance.

import { DAY_MS } from '../rules.ts';
import type { ResurfaceNote } from './cards.ts';

const MIN_AGE_DAYS = 30;
const SAMPLE = 10;

/** The oldest first. Notes that were never shown come before the others of their age. */
export function samplePastSelfNotes<
  Note extends Pick<ResurfaceNote, 'path' | 'createdAt' | 'lastReviewedAt'>,
>(notes: readonly Note[], now: number, rng: () => number): Note[] {
  const old = notes
    .filter(({ createdAt }) => now - createdAt >= MIN_AGE_DAYS * DAY_MS)
    .sort((a, b) => a.createdAt - b.createdAt || (a.path < b.path ? -1 : 1));
  const count = Math.min(SAMPLE, old.length);
  return Array.from({ length: count }, (_, at) => {
    const bound = (slice: number) => Math.floor((slice * old.length) / count);
    const slice = old.slice(bound(at), bound(at + 1));
    const unseen = slice.filter(({ lastReviewedAt }) => lastReviewedAt === null);
    const pool = unseen.length > 0 ? unseen : slice;
    return pool[Math.min(pool.length - 1, Math.floor(rng() * pool.length))]!;
  });
}
