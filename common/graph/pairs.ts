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
  // Numbers that hold a pair and the place of its link: sorted, parallel links lie side by side.
  const keys = new Float64Array(links.length);
  let found = 0;
  for (const [i, { source, target }] of links.entries()) {
    const a = placeOf.get(source);
    const b = placeOf.get(target);
    if (a === undefined || b === undefined || a === b) continue;
    keys[found++] = (Math.min(a, b) * count + Math.max(a, b)) * links.length + i;
  }
  const pairs: Required<WeightedLink>[] = [];
  let last = -1;
  for (const key of keys.subarray(0, found).sort()) {
    const pair = Math.floor(key / links.length);
    const { weight = 1 } = links[key % links.length]!;
    const known = pair === last && pairs.at(-1);
    if (known) known.weight = join(known.weight, weight);
    else pairs.push({ source: ids[Math.floor(pair / count)]!, target: ids[pair % count]!, weight });
    last = pair;
  }
  return pairs;
}

export function sum(a: number, b: number): number {
  return a + b;
}
