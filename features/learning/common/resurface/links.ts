// Notes that might belong together, and are not linked yet.

import { DAY_MS } from '../rules.ts';
import { type LinkCandidate, type ResurfaceNote, topFolder } from './cards.ts';

const RECENT_DAYS = 14;
const MOST_NOTES = 40;
const LONGEST_CHANCE = 3;
const OTHER_FOLDER = 1.2;
const OVERLAP_SCORE = 0.5;

export type AreLinked = (a: string, b: string) => boolean;

/** Made in the last two weeks. */
export function recentNotes(notes: readonly ResurfaceNote[], now: number): ResurfaceNote[] {
  return notes.filter(({ createdAt }) => createdAt >= now - RECENT_DAYS * DAY_MS);
}

/** The notes of the universe, with the links between them. */
export type LinkedNotes = ReadonlyMap<
  string,
  { outgoing_links: readonly string[]; incoming_links: readonly string[] }
>;

export function linkedIn(notes: LinkedNotes): AreLinked {
  return (a, b) => {
    const note = notes.get(a);
    return note !== undefined && [...note.outgoing_links, ...note.incoming_links].includes(b);
  };
}

/** The two recent notes whose titles share the most words; more than three of them are no chance. */
export function titleOverlapLink(
  notes: readonly ResurfaceNote[],
  activeRoots: ReadonlySet<string>,
  areLinked: AreLinked,
  now: number,
): LinkCandidate[] {
  const known = recentNotes(notes, now)
    .filter(({ path }) => activeRoots.has(topFolder(path)))
    .slice(0, MOST_NOTES)
    .map(({ path, title }) => ({ path, words: titleWords(title) }));
  let best: { fromPath: string; toPath: string; score: number } | undefined;
  for (const [at, a] of known.entries()) {
    for (const b of known.slice(at + 1)) {
      const shared = a.words.intersection(b.words).size;
      const score = topFolder(a.path) === topFolder(b.path) ? shared : shared * OTHER_FOLDER;
      if (shared <= LONGEST_CHANCE || score <= (best?.score ?? 0)) continue;
      if (!areLinked(a.path, b.path)) best = { fromPath: a.path, toPath: b.path, score };
    }
  }
  if (!best) return [];
  const { fromPath, toPath } = best;
  return [{ fromPath, toPath, score: OVERLAP_SCORE, cluster: topFolder(fromPath) }];
}

function titleWords(title: string): Set<string> {
  const words = title.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  return new Set(words.filter(({ length }) => length >= 4));
}
