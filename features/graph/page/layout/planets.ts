// Which domains leave the sphere for a body of their own, and what is kept of these bodies.

import type { PlanetPolicy } from '../constants.ts';
import { isVec3 } from './directions.ts';
import { countSignificantFolders, subFolders } from './folders.ts';
import type { Vec3 } from './geometry.ts';
import type { Adjacency } from './graph.ts';

/** Directions are seen from the planet's middle: across, away from the core, across. */
export interface PlanetBodyRecord {
  dirs: Record<string, Vec3>;
  /** The islets that are moons. */
  moons: string[];
  /** Only for a planet without islets. */
  order?: string[];
}

export interface PlanetRecord {
  promoted: string[];
  bodies: Record<string, PlanetBodyRecord>;
}

/** A large domain whose notes are well linked, or lie in several folders. What was a planet stays one longer. */
export function isPlanetSized(
  ids: readonly string[],
  adjacency: Adjacency,
  wasPlanet: boolean,
  policy: PlanetPolicy,
): boolean {
  const hold = wasPlanet ? policy.holdRatio : 1;
  if (ids.length < hold * policy.promoteAt) return false;
  if (countSignificantFolders(subFolders(ids)) >= policy.minSigFolders) return true;
  const members = new Set(ids);
  let links = 0; // each counts from both ends
  for (const id of ids) {
    for (const other of adjacency.get(id) ?? []) if (members.has(other)) links++;
  }
  return links / ids.length >= hold * policy.minLinksPerNote;
}

export function isMoonSized(
  notes: number,
  planetNotes: number,
  wasMoon: boolean,
  policy: PlanetPolicy,
): boolean {
  const hold = wasMoon ? policy.holdRatio : 1;
  return notes >= hold * policy.moonAt && notes <= (policy.moonMaxShare / hold) * planetNotes;
}

/** What is left of a kept record when everything malformed is taken out. */
export function parsePlanetRecord(value: unknown): PlanetRecord {
  const { promoted, bodies } = recordOf(value);
  const kept = Object.entries(recordOf(bodies)).flatMap(([key, body]) => {
    if (typeof body !== 'object' || body === null) return [];
    const { dirs, moons, order } = body as Record<string, unknown>;
    const known = Object.entries(recordOf(dirs)).filter((dir): dir is [string, Vec3] =>
      isVec3(dir[1]),
    );
    const record: PlanetBodyRecord = { dirs: Object.fromEntries(known), moons: textsOf(moons) };
    if (Array.isArray(order)) record.order = textsOf(order);
    return [[key, record] as const];
  });
  return { promoted: textsOf(promoted), bodies: Object.fromEntries(kept) };
}

function recordOf(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};
}

function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((text) => typeof text === 'string') : [];
}
