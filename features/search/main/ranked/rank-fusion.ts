// Joins rankings whose scores cannot be compared: only the rank of a note in each one counts.

import { compareIds } from '#base/common/compare-ids.ts';

export interface Ranking {
  /** The best first. */
  paths: readonly string[];
  weight: number;
}

/** The greater `k`, the less the first ranks stand out. */
export function rrf(rankings: readonly Ranking[], k: number): Map<string, number> {
  const scores = new Map<string, number>();
  for (const { paths, weight } of rankings) {
    for (const [index, path] of paths.entries()) {
      scores.set(path, (scores.get(path) ?? 0) + weight / (k + index + 1));
    }
  }
  return scores;
}

/** The best first; those with the same score by their paths. */
export function sortByScore(scores: ReadonlyMap<string, number>): string[] {
  return [...scores.keys()].sort((a, b) => scores.get(b)! - scores.get(a)! || compareIds(a, b));
}
