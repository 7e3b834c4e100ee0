// Growth moves nothing at once: a region that people know keeps its notes and its place until it has
// outgrown them, or nobody is left on its islets. Only then is it laid out afresh; the others stay.

import { compareIds } from '#base/common/compare-ids.ts';
import { isNumberedKey } from './anchor-cache.ts';
import { isAtlasRegion } from './atlas.ts';
import type { Vec3 } from './geometry.ts';
import type { Adjacency } from './graph.ts';
import { pickHub } from './graph.ts';
import type { LayoutPart, Region } from './membership.ts';
import type { AnchorRecord, UniverseLayout } from './universe-layout.ts';

/** `kept` is the region as it was; null for one that is laid out afresh. */
export interface SettledRegion extends Region {
  kept: AnchorRecord | null;
}

/** A region has room for half as many notes again, a small one for a few more. */
const MOST_GROWTH = 1.5;
const SPARE = 8;

/** `domainOf` are the domains of today. */
export function keepRegions(
  regions: readonly Region[],
  before: UniverseLayout | null,
  domainOf: ReadonlyMap<string, LayoutPart>,
  adjacency: Adjacency,
): SettledRegion[] {
  if (!before) return regions.map((region) => ({ ...region, kept: null }));
  const regionOf = new Map(
    regions.flatMap((region) => notesOf(region).map((id) => [id, region] as const)),
  );
  const holds = (anchor: AnchorRecord) =>
    liesTogether(anchor, regionOf) || liesTogether(anchor, domainOf);
  const kept = new Set(before.anchors.filter(holds));
  for (;;) {
    const settled = regroup(regions, before, kept, adjacency);
    const outgrown = settled.flatMap(({ kept, size, bodyIds }) => {
      if (!kept) return [];
      return size > kept.laidFor * MOST_GROWTH + SPARE || isDeserted(kept, bodyIds) ? [kept] : [];
    });
    if (outgrown.length === 0) {
      return settled.map((region) => rename(region, domainOf, regionOf));
    }
    for (const anchor of outgrown) kept.delete(anchor);
  }
}

/** Whether all its islets have lost their notes: there is nothing then for new ones to join. */
function isDeserted({ islets }: AnchorRecord, bodyIds: readonly string[]): boolean {
  return islets?.every(({ ids }) => !ids.some((id) => bodyIds.includes(id))) ?? false;
}

/**
 * A region that has most of a domain bears its name, also when that changed; one that gathers domains
 * bears that of the region that it would be today.
 */
function rename(
  region: SettledRegion,
  domainOf: ReadonlyMap<string, LayoutPart>,
  regionOf: ReadonlyMap<string, Region>,
): SettledRegion {
  if (!region.kept) return region;
  const ids = notesOf(region);
  if (isAtlasRegion(region.key)) {
    const [today, count] = mostFrequent(ids.flatMap((id) => regionOf.get(id) ?? []));
    const isSame = today && isAtlasRegion(today.key) && count >= today.size / 2;
    return isSame ? { ...region, label: today.label } : region;
  }
  const [domain, count] = mostFrequent(ids.flatMap((id) => domainOf.get(id) ?? []));
  return domain && count >= domain.ids.length / 2 ? { ...region, label: domain.label } : region;
}

function notesOf({ hubId, bodyIds, fringeIds }: Omit<Region, 'size'>): string[] {
  return (hubId === null ? [] : [hubId]).concat(bodyIds, fringeIds);
}

/** Whether at least half of its notes still have one group in common. */
function liesTogether(anchor: AnchorRecord, groupOf: ReadonlyMap<string, unknown>): boolean {
  const groups = notesOf(anchor).flatMap((id) => (groupOf.has(id) ? [groupOf.get(id)] : []));
  const [, most] = mostFrequent(groups);
  return most > 0 && most >= groups.length / 2;
}

/** Known notes stay in kept regions; new ones join those of their domain. */
function regroup(
  regions: readonly Region[],
  { anchorOf }: UniverseLayout,
  kept: ReadonlySet<AnchorRecord>,
  adjacency: Adjacency,
): SettledRegion[] {
  const byKey = new Map([...kept].map((anchor) => [anchor.key, anchor]));
  const settled = new Map<AnchorRecord | Region, SettledRegion>();
  for (const region of regions) {
    const namesake = isNumberedKey(region.key) ? undefined : byKey.get(region.key);
    const ownerOfNew = (kin: Iterable<string> = []) => {
      const [owner] = mostFrequent([...kin].flatMap((id) => anchorOf.get(id) ?? []));
      return owner && kept.has(owner) ? owner : (namesake ?? region);
    };
    const ownerOfPart = new Map(
      region.parts?.flatMap(({ ids }) => {
        const owner = ownerOfNew(ids);
        return ids.map((id) => [id, owner] as const);
      }),
    );
    const ownerOfOthers = region.parts ? null : ownerOfNew(notesOf(region));
    const fringe = new Set(region.fringeIds);
    for (const id of notesOf(region)) {
      const known = anchorOf.get(id);
      const owner =
        known && kept.has(known)
          ? known
          : (ownerOfPart.get(id) ?? ownerOfOthers ?? ownerOfNew(adjacency.get(id)));
      if (!settled.has(owner)) {
        const { key, label, synthetic, hubId } = owner;
        const anchor = owner === region ? null : (owner as AnchorRecord);
        settled.set(owner, {
          key,
          label,
          synthetic,
          hubId,
          bodyIds: [],
          fringeIds: [],
          size: 0,
          kept: anchor,
          ...(!anchor && region.parts && { parts: region.parts }),
        });
      }
      const own = settled.get(owner)!;
      own.size++;
      (fringe.has(id) ? own.fringeIds : own.bodyIds).push(id);
    }
  }
  return [...settled.values()]
    .map((region) => {
      let { key } = region;
      while (!region.kept && byKey.has(key)) key += "'"; // numbers are given anew each time
      return { ...region, key, ...withHub(region, adjacency) };
    })
    .sort((a, b) => compareIds(a.key, b.key));
}

/** The hub of before, as long as it is there. */
function withHub({ hubId, bodyIds, fringeIds }: Region, adjacency: Adjacency) {
  const isGone = hubId !== null && !bodyIds.includes(hubId);
  const hub = !isGone
    ? hubId
    : bodyIds.length > 0
      ? pickHub(bodyIds, (id) => adjacency.get(id)?.size ?? 0)
      : null;
  return {
    hubId: hub,
    bodyIds: bodyIds.filter((id) => id !== hub).sort(compareIds),
    fringeIds: fringeIds.sort(compareIds),
  };
}

/** The places of before; whoever asks knows that the note was there. */
export function readHomes(layout: UniverseLayout | null): (id: string) => Vec3 {
  const { ids = [], homes = [] } = layout ?? {};
  const placeOf = new Map(ids.map((id, i) => [id, i * 3]));
  return (id) => {
    const at = placeOf.get(id)!;
    return [homes[at]!, homes[at + 1]!, homes[at + 2]!];
  };
}

/** With how often it is there. */
export function mostFrequent<Item>(
  items: readonly Item[],
): [item: Item | undefined, count: number] {
  const counts = new Map<Item, number>();
  let best: Item | undefined;
  let most = 0;
  for (const item of items) {
    const count = (counts.get(item) ?? 0) + 1;
    counts.set(item, count);
    if (count > most) [best, most] = [item, count];
  }
  return [best, most];
}
