// Links between notes as the layout reads them: neighbours, weights, the best linked, a queue.

import { compareIds } from '#base/common/compare-ids.ts';

export type Adjacency = ReadonlyMap<string, ReadonlySet<string>>;

/** A number for each linked pair, found from both ends. */
export type PairMap = Map<string, Map<string, number>>;

export function buildAdjacency(
  edges: Iterable<{ source: string; target: string }>,
): Map<string, Set<string>> {
  const adjacency = new Map<string, Set<string>>();
  const join = (a: string, b: string) => {
    const known = adjacency.get(a);
    if (known) known.add(b);
    else adjacency.set(a, new Set([b]));
  };
  for (const { source, target } of edges) {
    if (source === target) continue;
    join(source, target);
    join(target, source);
  }
  return adjacency;
}

/** Neighbours that count, the hub of the domain left out: it is linked to everybody. */
export function realDegree(
  id: string,
  adjacency: Adjacency,
  isRealNote: (id: string) => boolean,
  hubId: string | null,
): number {
  let degree = 0;
  for (const other of adjacency.get(id) ?? []) if (other !== hubId && isRealNote(other)) degree++;
  return degree;
}

export function setPairWeight(
  pairs: PairMap,
  a: string,
  b: string,
  update: (known: number | undefined) => number,
): void {
  for (const [from, to] of [
    [a, b],
    [b, a],
  ] as const) {
    let partners = pairs.get(from);
    if (!partners) pairs.set(from, (partners = new Map()));
    partners.set(to, update(partners.get(to)));
  }
}

/** The best linked note; among equals the first by id. */
export function pickHub(ids: readonly string[], degree: (id: string) => number): string {
  return ids.reduce((best, id) => {
    const lead = degree(id) - degree(best);
    return lead > 0 || (lead === 0 && id < best) ? id : best;
  });
}

export function byDegree(degree: (id: string) => number): (a: string, b: string) => number {
  return (a, b) => degree(b) - degree(a) || compareIds(a, b);
}

/** A queue that gives its least item first. */
export function createPriorityQueue<Item>(isLess: (a: Item, b: Item) => boolean) {
  const heap: Item[] = [];
  const swap = (i: number, j: number) => {
    [heap[i], heap[j]] = [heap[j]!, heap[i]!];
  };
  return {
    push(item: Item): void {
      let i = heap.push(item) - 1;
      for (let up = (i - 1) >> 1; i > 0 && isLess(heap[i]!, heap[up]!); up = (i - 1) >> 1) {
        swap(i, up);
        i = up;
      }
    },
    pop(): Item | undefined {
      const first = heap[0];
      const last = heap.pop();
      if (heap.length === 0) return first;
      heap[0] = last!;
      for (let i = 0; ; ) {
        let least = i;
        for (const child of [2 * i + 1, 2 * i + 2]) {
          if (child < heap.length && isLess(heap[child]!, heap[least]!)) least = child;
        }
        if (least === i) return first;
        swap(i, least);
        i = least;
      }
    },
  };
}
