// Groups of notes found by their links alone: each note takes the label that its neighbours favour.

import type { WeightedLink } from './cells.ts';
import { DUST_KEY } from './cells.ts';

/**
 * Each pass can move labels again, and notes may keep swapping them; this bound ends the loop even
 * when no pass comes out unchanged.
 */
const MOST_PASSES = 12;

/** Communities named c0, c1 …; notes in a community of fewer than `minSize` are dust. */
export function labelPropagationClusters(
  notes: readonly { id: string }[],
  links: readonly WeightedLink[],
  minSize = 3,
): Map<string, string> {
  // Sorted ids fix the index of each note, and ties, visiting order and final names rest on those
  // indexes, so the order of `notes` has no say.
  const ids = notes.map(({ id }) => id).sort();
  const indexOf = new Map(ids.map((id, i) => [id, i]));
  const neighbours: { to: number; weight: number }[][] = ids.map(() => []);
  const strength = new Float64Array(ids.length);
  for (const { source, target, weight = 1 } of links) {
    const a = indexOf.get(source);
    const b = indexOf.get(target);
    // Links to unknown notes and from a note to itself carry no vote.
    if (a === undefined || b === undefined || a === b) continue;
    neighbours[a]!.push({ to: b, weight });
    neighbours[b]!.push({ to: a, weight });
    strength[a]! += weight;
    strength[b]! += weight;
  }

  const labels = Int32Array.from(ids, (_, i) => i);
  // Weakly linked notes choose first. Notes without links are left out and keep their own label.
  // With links a-b and b-c of weight 1, the order is a, c, b: a and c take b's label 1, b finds 2
  // votes for it and stays, and all three end in c0.
  const order = ids
    .map((_, i) => i)
    .filter((i) => neighbours[i]!.length > 0)
    .sort((a, b) => strength[a]! - strength[b]! || a - b);
  const votes = new Float64Array(ids.length); // for each label; all zero between two notes
  let changed = true;
  for (let pass = 0; changed && pass < MOST_PASSES; pass++) {
    changed = false;
    for (const i of order) {
      for (const { to, weight } of neighbours[i]!) votes[labels[to]!]! += weight;
      let favoured = -1;
      let most = -1;
      for (const { to } of neighbours[i]!) {
        const label = labels[to]!;
        const sum = votes[label]!;
        // A tie goes to the lowest label, whatever the order of the links.
        if (sum > most || (sum === most && label < favoured)) {
          favoured = label;
          most = sum;
        }
      }
      // Clearing just the labels touched costs as little as the neighbours are few; a leftover sum
      // would count as votes for the next note.
      for (const { to } of neighbours[i]!) votes[labels[to]!] = 0;
      if (labels[i] === favoured) continue;
      // Written in place, so notes later in the same pass already vote with the new label.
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
      // Numbers are given at the first note of each large enough community, so dust leaves no gap
      // in c0, c1 and so on.
      if (!keys.has(label)) keys.set(label, `c${keys.size}`);
      return [id, keys.get(label)!];
    }),
  );
}
