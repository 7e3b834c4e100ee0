// Of more links than anyone can tell apart, those that show most of what is in view: each linked note
// there has one before any has many.

import type { GraphScene } from '../graph-scene.ts';

/** Where a note is in the window, in pixels. */
export type Spot = readonly [x: number, y: number];

/** A shorter link cannot be seen as a line. */
const LEAST_LENGTH = 24;
/** What speaks against a link besides its length, in pixels. */
const TAKEN = 300;
const OUTSIDE = 2000;
const UNSEEN = 4000;

/** `spots` are the notes in view. At most `few` links, unless more are needed to serve each note. */
export function linksInView(
  { nodeById, adjacency }: Pick<GraphScene, 'nodeById' | 'adjacency'>,
  spots: ReadonlyMap<string, Spot>,
  { few, most }: { few: number; most: number },
): [from: string, to: string][] {
  const links = (id: string) => nodeById.get(id)?.connections ?? 0;
  const byLinks = [...spots.keys()].sort((a, b) => links(a) - links(b));
  const rank = new Map(byLinks.map((id, i) => [id, i]));
  const chosen = new Map<string, Set<string>>();
  const found: [from: string, to: string][] = [];
  const choose = (a: string, b: string) => {
    if (chosen.get(a)?.has(b)) return;
    for (const [from, to] of [
      [a, b],
      [b, a],
    ] as const) {
      const known = chosen.get(from);
      if (known) known.add(to);
      else chosen.set(from, new Set([to]));
    }
    found.push([a, b]);
  };

  // Those with the fewest links have the least choice: they come first. Short links are the clearest,
  // and one to a note that has none yet serves both.
  for (const id of byLinks) {
    if (found.length === most) return found;
    if (chosen.has(id)) continue;
    let best: string | undefined;
    let least = Number.POSITIVE_INFINITY;
    for (const other of adjacency.get(id) ?? []) {
      const length = lengthOf(spots.get(id)!, spots.get(other));
      const cost = length + (chosen.has(other) ? TAKEN : 0) + (length < LEAST_LENGTH ? UNSEEN : 0);
      if (cost >= least) continue;
      best = other;
      least = cost;
    }
    if (best !== undefined) choose(id, best);
  }
  for (const id of byLinks.toReversed()) {
    for (const other of adjacency.get(id) ?? []) {
      if (found.length >= few) return found;
      if (!(rank.get(other)! < rank.get(id)!)) continue; // each pair once, both in view
      if (lengthOf(spots.get(id)!, spots.get(other)) >= LEAST_LENGTH) choose(id, other);
    }
  }
  return found;
}

function lengthOf([x, y]: Spot, other: Spot | undefined): number {
  return other ? Math.hypot(other[0] - x, other[1] - y) : OUTSIDE;
}
