// Links without a direction: each pair of linked notes once.

import type { WeightedLink } from './cells.ts';

/**
 * In the order of `ids`, which also decides who is the source. Links that lead elsewhere, or from a
 * note to itself, are left out; `join` makes one weight of parallel links. With `aliasOf` other notes
 * stand for those at the ends.
 */
export function joinPairs(
  ids: readonly string[],
  links: readonly WeightedLink[],
  join: (a: number, b: number) => number,
  aliasOf?: ReadonlyMap<string, string>,
): Required<WeightedLink>[] {
  const count = ids.length;
  const placeOf = new Map(ids.map((id, i) => [id, i]));
  for (const [id, alias] of aliasOf ?? []) placeOf.set(id, placeOf.get(alias)!);
  const weights = new Map<number, number>(); // a number is found sooner than a text of two paths
  for (const { source, target, weight = 1 } of links) {
    const a = placeOf.get(source);
    const b = placeOf.get(target);
    if (a === undefined || b === undefined || a === b) continue;
    const pair = a < b ? a * count + b : b * count + a;
    const known = weights.get(pair);
    weights.set(pair, known === undefined ? weight : join(known, weight));
  }
  return Array.from(Float64Array.from(weights.keys()).sort(), (pair) => ({
    source: ids[Math.floor(pair / count)]!,
    target: ids[pair % count]!,
    weight: weights.get(pair)!,
  }));
}

export function sum(a: number, b: number): number {
  return a + b;
}
