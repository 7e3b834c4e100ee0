// Groups of notes found by their links alone: each note takes the label that its neighbours favour.

import type { WeightedLink } from './cells.ts';
import { DUST_KEY } from './cells.ts';
import { neighboursOf, pairsOf, sum } from './pairs.ts';

const MOST_PASSES = 12;

/** Communities named c0, c1 …; notes in a community of fewer than `minSize` are dust. */
export function labelPropagationClusters(
  notes: readonly { id: string }[],
  links: readonly WeightedLink[],
  minSize = 3,
): Map<string, string> {
  const ids = notes.map(({ id }) => id).sort();
  const pairs = pairsOf(ids, links, sum);
  const { from, to, weights } = neighboursOf(ids.length, pairs);
  const strength = new Float64Array(ids.length);
  for (let i = 0; i < ids.length; i++) {
    for (let k = from[i]!; k < from[i + 1]!; k++) strength[i]! += weights[k]!;
  }

  const labels = Int32Array.from(ids, (_, i) => i);
  const order = ids
    .map((_, i) => i)
    .filter((i) => from[i + 1]! > from[i]!)
    .sort((a, b) => strength[a]! - strength[b]! || a - b);
  const votes = new Float64Array(ids.length); // for each label; all zero between two notes
  let changed = true;
  for (let pass = 0; changed && pass < MOST_PASSES; pass++) {
    changed = false;
    for (const i of order) {
      const end = from[i + 1]!;
      for (let k = from[i]!; k < end; k++) votes[labels[to[k]!]!]! += weights[k]!;
      let favoured = -1;
      let most = -1;
      for (let k = from[i]!; k < end; k++) {
        const label = labels[to[k]!]!;
        const sum = votes[label]!;
        if (sum > most || (sum === most && label < favoured)) {
          favoured = label;
          most = sum;
        }
      }
      for (let k = from[i]!; k < end; k++) votes[labels[to[k]!]!] = 0;
      if (labels[i] === favoured) continue;
      labels[i] = favoured;
      changed = true;
    }
  }

  const sizes = new Uint32Array(ids.length);
  for (const label of labels) sizes[label]!++;
  const keys = new Map<number, string>();
  return new Map(
    ids.map((id, i) => {
      const label = labels[i]!;
      if (sizes[label]! < minSize) return [id, DUST_KEY];
      if (!keys.has(label)) keys.set(label, `c${keys.size}`);
      return [id, keys.get(label)!];
    }),
  );
}
