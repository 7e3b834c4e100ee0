// What one layout leaves to the next, so that domains, islets and planets stay where people know them.

import type { Vec3 } from './geometry.ts';
import type { IsletRecord } from './islets.ts';
import type { LayoutDomain } from './membership.ts';
import { type PlanetRecord, parsePlanetRecord } from './planets.ts';

export interface AnchorCache {
  v: 1;
  /** By domain, as everything here. */
  dirs: Record<string, Vec3>;
  islets?: Record<string, IsletRecord>;
  planets?: PlanetRecord;
  /** A note of each domain that only its links hold together: it tells which one that was. */
  hubs?: Record<string, string>;
}

/** Nothing of another version, or of one without directions. */
export function readAnchorCache(cache: unknown): Partial<AnchorCache> {
  const kept = (cache ?? {}) as Partial<AnchorCache>;
  const isOurs = kept.v === 1 && typeof kept.dirs === 'object' && kept.dirs !== null;
  return isOurs ? kept : {};
}

/** The records under the keys that their domains have today. */
export function followDomains(
  { dirs, islets, planets, hubs }: Partial<AnchorCache>,
  domains: readonly LayoutDomain[],
): Required<Pick<AnchorCache, 'dirs' | 'islets' | 'planets'>> {
  const keys = keysOfToday(hubs ?? {}, domains);
  const keyOf = (key: string) => keys.get(key) ?? key;
  const follow = <Value>(records: Readonly<Record<string, Value>> | null | undefined) =>
    Object.fromEntries(Object.entries(records ?? {}).map(([key, value]) => [keyOf(key), value]));
  const { promoted, bodies } = parsePlanetRecord(planets);
  return {
    dirs: follow(dirs),
    islets: follow(islets),
    planets: { promoted: promoted.map(keyOf), bodies: follow(bodies) },
  };
}

/** The `hubs` of the next cache. */
export function hubsOfGroups(
  domains: readonly Pick<LayoutDomain, 'key' | 'hubId'>[],
): Record<string, string> {
  return Object.fromEntries(
    domains.flatMap(({ key, hubId }) =>
      isNumberedKey(key) && hubId !== null ? [[key, hubId]] : [],
    ),
  );
}

/** Groups found by links are numbered, or named after their best linked note: neither lasts. */
export function isNumberedKey(key: string): boolean {
  return /^(?:c\d+'*|atlas:.*\.md)$/i.test(key);
}

/** Every old key of a group; one that is no more gets a key that nobody asks for. */
function keysOfToday(
  hubs: Readonly<Record<string, string>>,
  domains: readonly LayoutDomain[],
): Map<string, string> {
  const groupOf = new Map(
    domains.flatMap(({ key, ids }) =>
      isNumberedKey(key) ? ids.map((id) => [id, key] as const) : [],
    ),
  );
  const found = new Set<string>();
  return new Map(
    Object.entries(hubs).map(([old, hub]) => {
      const key = groupOf.get(hub);
      if (key === undefined || found.has(key)) return [old, `gone:${old}`];
      found.add(key);
      return [old, key];
    }),
  );
}
