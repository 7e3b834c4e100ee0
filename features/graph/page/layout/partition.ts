// Groups of notes around hubs: who is nearest to whom, and which groups are too small to stand.

import { compareIds } from '#base/common/compare-ids.ts';
import { type Grain, leastGroupSize } from './folders.ts';
import { createPriorityQueue } from './graph.ts';
import type { LayoutWeighting } from './weights.ts';

/** Distances this close are the same: sums of fractions differ by their order. */
const TOLERANCE = 1e-12;

/** One group a hub. A note as near to two hubs joins the first; one that no path reaches, too. */
export function partitionByHubs(
  ids: readonly string[],
  graph: LayoutWeighting,
  hubs: readonly string[],
): string[][] {
  const { owners } = searchFrom(hubs, graph, () => true);
  const groups = hubs.map((): string[] => []);
  for (const id of ids) groups[owners.get(id) ?? 0]!.push(id);
  return groups;
}

/** The hub, then the notes of the previous order, then the others by their distance from the hub. */
export function orderIslet(
  ids: readonly string[],
  hub: string,
  graph: LayoutWeighting,
  previous: readonly string[] = [],
): string[] {
  const members = new Set(ids);
  const { distances } = searchFrom([hub], graph, (id) => members.has(id));
  const order = new Set([hub, ...previous.filter((id) => members.has(id))]);
  const far = (id: string) => distances.get(id) ?? Number.POSITIVE_INFINITY;
  const rest = ids.filter((id) => !order.has(id));
  rest.sort((a, b) => (far(a) === far(b) ? compareIds(a, b) : far(a) - far(b)));
  return [...order, ...rest];
}

/**
 * Dissolves groups that are too small, the smallest first: each of their notes joins the remaining
 * group to which it is closest. `kept` are the places of those that remain.
 */
export function mergeSmallGroups(
  groups: readonly (readonly string[])[],
  keys: readonly string[],
  { weight }: LayoutWeighting,
  grain: Grain,
): { groups: string[][]; kept: number[] } {
  const sizeOf = (i: number) => groups[i]!.length;
  const places = groups.map((_, i) => i);
  const least = leastGroupSize(
    places.reduce((sum, i) => sum + sizeOf(i), 0),
    grain,
  );
  const large = places.filter((i) => sizeOf(i) >= least);
  const kept =
    large.length > 0 ? large : [places.reduce((a, b) => (sizeOf(b) > sizeOf(a) ? b : a))];
  const merged = kept.map((i) => [...groups[i]!]);
  const groupOf = new Map(merged.flatMap((group, g) => group.map((id) => [id, g] as const)));
  const small = places.filter((i) => !kept.includes(i));
  small.sort((a, b) => sizeOf(a) - sizeOf(b) || compareIds(keys[a]!, keys[b]!));
  for (const id of small.flatMap((i) => groups[i]!)) {
    const pull = merged.map(() => 0);
    for (const [other, near] of weight.get(id) ?? []) {
      const g = groupOf.get(other);
      if (g !== undefined) pull[g]! += near;
    }
    const measure = pull.some((sum) => sum > 0) ? pull : merged.map(({ length }) => length);
    const g = measure.indexOf(Math.max(...measure));
    merged[g]!.push(id);
    groupOf.set(id, g);
  }
  if (small.length > 0) for (const group of merged) group.sort(compareIds);
  return { groups: merged, kept };
}

function searchFrom(
  hubs: readonly string[],
  { weight, order }: LayoutWeighting,
  isInside: (id: string) => boolean,
) {
  const distances = new Map<string, number>();
  const owners = new Map<string, number>();
  const queue = createPriorityQueue<{ id: string; distance: number; hub: number }>(
    (a, b) => (a.distance - b.distance || a.hub - b.hub || compareIds(a.id, b.id)) < 0,
  );
  hubs.forEach((id, hub) => {
    distances.set(id, 0);
    owners.set(id, hub);
    queue.push({ id, distance: 0, hub });
  });
  for (let next = queue.pop(); next; next = queue.pop()) {
    const { id, distance, hub } = next;
    if (distance > distances.get(id)! || hub !== owners.get(id)) continue;
    for (const partner of order.get(id) ?? []) {
      if (!isInside(partner)) continue;
      const reached = distance + 1 - weight.get(id)!.get(partner)!;
      const known = distances.get(partner) ?? Number.POSITIVE_INFINITY;
      const isNearer =
        reached < known - TOLERANCE ||
        (Math.abs(reached - known) <= TOLERANCE && hub < owners.get(partner)!);
      if (!isNearer) continue;
      distances.set(partner, reached);
      owners.set(partner, hub);
      queue.push({ id: partner, distance: reached, hub });
    }
  }
  return { distances, owners };
}
