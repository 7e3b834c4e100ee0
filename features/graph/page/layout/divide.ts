// How one domain is divided: into a planet with islets, islets on its cap, or not at all.

import type { PlanetPolicy } from '../constants.ts';
import { PLANET_POLICY } from '../constants.ts';
import type { AnchorCache } from './anchor-cache.ts';
import { placeRegionIslets } from './discs.ts';
import type { Vec3 } from './geometry.ts';
import type { DomainCap, PlacedIslet } from './islet-caps.ts';
import { placeDomainIslets } from './islet-caps.ts';
import type { DomainNotes, IsletRecord, Tier } from './islets.ts';
import type { Region } from './membership.ts';
import type { Planet, PlanetIslet } from './planet-body.ts';
import { buildPlanet } from './planet-body.ts';
import type { PlanetBodyRecord } from './planets.ts';
import { isPlanetSized } from './planets.ts';

/** What is absent leaves the domain whole. */
export interface DividedDomain {
  tiers: Map<string, Tier>;
  homes?: Map<string, Vec3>;
  islets?: (PlacedIslet | PlanetIslet)[];
  planet?: Planet;
  isletRecord?: IsletRecord | null;
  bodyRecord?: PlanetBodyRecord;
}

/** `frozen` keeps planets and moons as they are. */
export interface PlanetOptions {
  frozen?: boolean;
  policy?: PlanetPolicy;
}

/** `kept` are the records of the last layout. */
export function createDivider(
  { adjacency, isRealNote, sources }: Pick<DomainNotes, 'adjacency' | 'isRealNote' | 'sources'>,
  kept: Pick<Required<AnchorCache>, 'islets' | 'planets'>,
  /** Regions of the atlas have many islets and are never planets. */
  planets: PlanetOptions | 'atlas' | null,
): (region: Region, cap: DomainCap) => DividedDomain {
  const { frozen = false, policy = PLANET_POLICY } = planets === 'atlas' ? {} : (planets ?? {});
  const isletsBefore = new Map(Object.entries(kept.islets));
  const before = kept.planets;
  const bodiesBefore = new Map(Object.entries(before.bodies));

  return ({ key, label, hubId, bodyIds: ids }, cap) => {
    const notes = { ids, hubId, adjacency, isRealNote, sources };
    if (planets === 'atlas') return placeRegionIslets(notes, cap, isletsBefore.get(key));
    const wasPlanet = before.promoted.includes(key);
    const isPlanet =
      planets !== null &&
      ids.length > 0 &&
      (frozen ? wasPlanet : isPlanetSized(ids, adjacency, wasPlanet, policy));
    if (isPlanet) {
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
