// Which notes of a graph belong together: each joins those that it is linked with most.

import type { NoteGraph } from './graph.ts';

export interface Community {
  /** Those with the most links first. */
  members: readonly string[];
  /** Links of the first members. */
  topDegree: number;
}

export interface Communities {
  /** The largest first. */
  groups: readonly Community[];
  /** By note: its place in `groups`. */
  groupOf: ReadonlyMap<string, number>;
  /** By note: how many links it has, both ways. */
  degrees: ReadonlyMap<string, number>;
}

const MOST_PASSES = 8;
const STEP = 1000;

/** Yields often, for those who must not do it all at once. */
export function* findCommunities({ nodes, edges }: NoteGraph): Generator<void, Communities> {
  const ids = nodes.map(({ id }) => id);
  const places = new Map(ids.map((id, at) => [id, at]));
  const near: { at: number; weight: number }[][] = ids.map(() => []);
  const degree = new Float64Array(ids.length);
  for (const [at, { source, target, weight = 1 }] of edges.entries()) {
    if (at % STEP === 0) yield;
    const [from, to] = [places.get(source), places.get(target)];
    if (from === undefined || to === undefined || from === to) continue;
    near[from]!.push({ at: to, weight });
    near[to]!.push({ at: from, weight });
    degree[from]! += weight;
    degree[to]! += weight;
  }
  const labels = yield* propagateLabels(near, degree, ids);
  const byLabel = Map.groupBy(ids.keys(), (at) => labels[at]!);
  const byDegree = (one: number, other: number) =>
    degree[other]! - degree[one]! || (ids[one]! < ids[other]! ? -1 : 1);
  yield;
  const groups = [...byLabel.values()]
    .sort((one, other) => other.length - one.length)
    .map((members) => {
      members.sort(byDegree);
      return { members: members.map((at) => ids[at]!), topDegree: degree[members[0]!]! };
    });
  return {
    groups,
    groupOf: new Map(groups.flatMap(({ members }, at) => members.map((id) => [id, at]))),
    degrees: new Map(ids.map((id, at) => [id, degree[at]!])),
  };
}

/** Those with few links choose first. */
function* propagateLabels(
  near: readonly (readonly { at: number; weight: number }[])[],
  degree: Float64Array,
  ids: readonly string[],
): Generator<void, Int32Array> {
  const labels = Int32Array.from(ids.keys());
  const order = [...ids.keys()]
    .filter((at) => near[at]!.length > 0)
    .sort((one, other) => degree[one]! - degree[other]! || (ids[one]! < ids[other]! ? -1 : 1));
  const sums = new Float64Array(ids.length);
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    let hasMoved = false;
    for (const [turn, at] of order.entries()) {
      if (turn % STEP === 0) yield;
      for (const neighbour of near[at]!) sums[labels[neighbour.at]!]! += neighbour.weight;
      let best = labels[at]!;
      for (const neighbour of near[at]!) {
        const label = labels[neighbour.at]!;
        const isBetter = sums[label]! > sums[best]! || (sums[label] === sums[best] && label < best);
        if (isBetter) best = label;
      }
      for (const neighbour of near[at]!) sums[labels[neighbour.at]!] = 0;
      if (best === labels[at]) continue;
      labels[at] = best;
      hasMoved = true;
    }
    if (!hasMoved) break;
  }
  return labels;
}
