// How one domain is divided: into a planet with islets, islets on its cap, or not at all.

import { PLANET_POLICY, type PlanetPolicy } from '../constants.ts';
import type { AnchorCache } from './anchor-cache.ts';
import { isAtlasRegion } from './atlas.ts';
import { placeRegionIslets } from './discs.ts';
import type { Vec3 } from './geometry.ts';
import type { Adjacency } from './graph.ts';
import type { SettledRegion } from './growth.ts';
import { type DomainCap, placeDomainIslets } from './islet-caps.ts';
import type { DomainNotes } from './islet-context.ts';
import { buildPlanet } from './planet-body.ts';
import { isPlanetSized } from './planets.ts';
import { growRegion } from './room.ts';
import type { DividedDomain } from './universe-layout.ts';

/** `frozen` keeps planets and moons as they are. */
export interface PlanetOptions {
  frozen?: boolean;
  policy?: PlanetPolicy;
}

/** Tells which domains are planets, by their woven notes without the hub. */
export function createPlanetTest(
  planets: PlanetOptions | null,
  adjacency: Adjacency,
  promoted: readonly string[],
): (key: string, ids: readonly string[]) => boolean {
  const { frozen = false, policy = PLANET_POLICY } = planets ?? {};
  return (key, ids) => {
    if (planets === null || ids.length === 0) return false;
    const wasPlanet = promoted.includes(key);
    return frozen ? wasPlanet : isPlanetSized(ids, adjacency, wasPlanet, policy);
  };
}

/** `kept` is what the last layout left; `parts` are the domains of all regions. */
export function createDivider(
  { parts: domains = [], ...vault }: Omit<DomainNotes, 'ids' | 'hubId'>,
  kept: Pick<Required<AnchorCache>, 'islets' | 'planets'> & { homeOf(id: string): Vec3 },
  isPlanet: (key: string, ids: readonly string[]) => boolean,
  { frozen = false, policy = PLANET_POLICY }: PlanetOptions,
): (region: SettledRegion, cap: DomainCap) => DividedDomain {
  const domainOf = new Map(domains.flatMap((part) => part.ids.map((id) => [id, part] as const)));
  const isletsBefore = new Map(Object.entries(kept.islets));
  const bodiesBefore = new Map(Object.entries(kept.planets.bodies));

  return (region, cap) => {
    const { key, label, hubId, bodyIds: ids, parts = [] } = region;
    const notes = { ...vault, ids, hubId, parts };
    if (region.kept) {
      const bodyRecord = bodiesBefore.get(key);
      const grown = growRegion(region, region.kept, { homeOf: kept.homeOf, domainOf, notes });
      return { ...grown, ...(grown.planet && bodyRecord && { bodyRecord }) };
    }
    if (isAtlasRegion(key)) return placeRegionIslets(notes, cap, isletsBefore.get(key));
    if (isPlanet(key, ids)) {
      const records = { islets: isletsBefore.get(key), body: bodiesBefore.get(key) };
      const { record, ...placed } = buildPlanet(notes, { ...cap, label }, records, {
        frozen,
        policy,
      });
      return { ...placed, bodyRecord: record };
    }
    const { tiers, placed } = placeDomainIslets(notes, cap, isletsBefore.get(key));
    if (!placed) return { tiers };
    return { tiers, homes: placed.homes, islets: placed.islets, isletRecord: placed.record };
  };
}
