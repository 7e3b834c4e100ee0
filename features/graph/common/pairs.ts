// Links without a direction: each pair of linked notes once.

import type { WeightedLink } from './cells.ts';

/** One pair of linked notes after the other, as their places in the list of notes. */
export interface Pairs {
  /** Before the other one in the list. */
  first: Uint32Array;
  second: Uint32Array;
  weights: Float64Array;
}

/**
 * In the order of `ids`. Links that lead elsewhere, or from a note to itself, are left out; `join`
 * makes one weight of parallel links. With `aliasOf` other notes stand for those at the ends.
 */
export function pairsOf(
  ids: readonly string[],
  links: readonly WeightedLink[],
  join: (a: number, b: number) => number,
  aliasOf?: ReadonlyMap<string, string>,
): Pairs {
  const placeOf = new Map(ids.map((id, i) => [id, i]));
  for (const [id, alias] of aliasOf ?? []) placeOf.set(id, placeOf.get(alias)!);
  // Columns of numbers: an object for each link would cost most of the time.
  const lower = new Uint32Array(links.length);
  const upper = new Uint32Array(links.length);
  const given = new Float64Array(links.length);
  let found = 0;
  for (const { source, target, weight = 1 } of links) {
    const a = placeOf.get(source);
    const b = placeOf.get(target);
    if (a === undefined || b === undefined || a === b) continue;
    lower[found] = Math.min(a, b);
    upper[found] = Math.max(a, b);
    given[found++] = weight;
  }
  const any = new Uint32Array(found).map((_, link) => link);
  const order = sortedBy(lower, sortedBy(upper, any, ids.length), ids.length);

  const first = new Uint32Array(found);
  const second = new Uint32Array(found);
  const weights = new Float64Array(found);
  let count = 0;
  for (const link of order) {
    const [a, b, weight] = [lower[link]!, upper[link]!, given[link]!];
    if (count > 0 && first[count - 1] === a && second[count - 1] === b) {
      weights[count - 1] = join(weights[count - 1]!, weight);
      continue;
    }
    first[count] = a;
    second[count] = b;
    weights[count++] = weight;
  }
  return {
    first: first.subarray(0, count),
    second: second.subarray(0, count),
    weights: weights.subarray(0, count),
  };
}

/** Links by one of their ends, which is below `size`; those with the same end keep their order. */
function sortedBy(ends: Uint32Array, links: Uint32Array, size: number): Uint32Array {
  const places = new Uint32Array(size + 1);
  for (let i = 0; i < links.length; i++) places[ends[links[i]!]! + 1]!++;
  for (let end = 0; end < size; end++) places[end + 1]! += places[end]!;
  const sorted = new Uint32Array(links.length);
  for (let i = 0; i < links.length; i++) sorted[places[ends[links[i]!]!]!++] = links[i]!;
  return sorted;
}

/** Those of note `i` stand in `to` and `weights` between `from[i]` and `from[i + 1]`. */
export function neighboursOf(size: number, { first, second, weights }: Pairs) {
  const from = new Uint32Array(size + 1);
  for (const ends of [first, second]) {
    for (let i = 0; i < ends.length; i++) from[ends[i]! + 1]!++;
  }
  for (let i = 0; i < size; i++) from[i + 1]! += from[i]!;
  const places = from.slice();
  const to = new Uint32Array(2 * first.length);
  const both = new Float64Array(2 * first.length);
  for (let i = 0; i < first.length; i++) {
    const [a, b] = [places[first[i]!]!++, places[second[i]!]!++];
    to[a] = second[i]!;
    to[b] = first[i]!;
    both[a] = both[b] = weights[i]!;
  }
  return { from, to, weights: both };
}

/** The summed weight of each note's pairs; notes without any are left out. */
export function degreesOf(
  ids: readonly string[],
  { first, second, weights }: Pairs,
): Map<string, number> {
  const degrees = new Float64Array(ids.length);
  for (let i = 0; i < weights.length; i++) {
    degrees[first[i]!]! += weights[i]!;
    degrees[second[i]!]! += weights[i]!;
  }
  return new Map(ids.flatMap((id, i) => (degrees[i]! > 0 ? [[id, degrees[i]!] as const] : [])));
}

/** The same pairs by name. */
export function namePairs(
  ids: readonly string[],
  { first, second, weights }: Pairs,
): Required<WeightedLink>[] {
  return Array.from(first, (place, i) => ({
    source: ids[place]!,
    target: ids[second[i]!]!,
    weight: weights[i]!,
  }));
}

export function sum(a: number, b: number): number {
  return a + b;
}
