// In which direction from the core each domain lies: linked domains side by side, known ones where
// they were, new ones in the largest gap.

import { compareIds } from '#base/common/compare-ids.ts';
import type { Vec3 } from './geometry.ts';
import { angleBetween, dot, fibonacciSphere, normalize } from './geometry.ts';
import type { PairMap } from './graph.ts';
import { setPairWeight } from './graph.ts';
import { FIRST_VIEW, spreadRegions, viewLack } from './spread.ts';

export interface LayoutEdge {
  source: string;
  target: string;
  /** Defaults to 1. */
  weight?: number;
}

const GAP_CANDIDATES = fibonacciSphere(2048);
/** A new region is small, and makes room for itself later. */
const LEAST_CAP = 0.15;
/** Radians between a new region and its neighbours, for both to grow. */
const ROOM_BETWEEN = 0.3;

/** `caps` by key. Known directions never move; `cached` is what an earlier call gave. */
export function resolveAnchorDirections(
  caps: ReadonlyMap<string, number>,
  edges: readonly LayoutEdge[],
  domainOf: ReadonlyMap<string, string>,
  cached: Readonly<Record<string, unknown>>,
): { dirs: Map<string, Vec3>; reused: number; inserted: number } {
  const keys = [...caps.keys()].sort(compareIds);
  const dirs = new Map<string, Vec3>();
  for (const key of keys) {
    const dir = Object.hasOwn(cached, key) ? cached[key] : undefined;
    if (!isVec3(dir) || dot(dir, dir) < 1e-9) continue;
    // A unit vector made one again would move by a hair at each start.
    dirs.set(key, Math.abs(dot(dir, dir) - 1) < 1e-9 ? dir : normalize(dir));
  }
  const reused = dirs.size;
  if (reused === 0) {
    const seeded = seedAnchorDirections(keys, interDomainWeights(edges, domainOf));
    const spots = keys.map((key) => ({ dir: seeded.get(key)!, cap: caps.get(key)! }));
    for (const [i, dir] of spreadRegions(spots).entries()) dirs.set(keys[i]!, dir);
  } else if (reused < keys.length) {
    const gaps = createGapFinder((dir) => viewLack(dir, LEAST_CAP) === 0);
    for (const dir of dirs.values()) gaps.add(dir);
    let isRoom = true; // there may be a thousand new ones
    for (const key of keys) {
      if (dirs.has(key)) continue;
      const dir: Vec3 | undefined = isRoom
        ? findRoomInSight(caps.get(key)!, dirs, caps)
        : undefined;
      isRoom = dir !== undefined;
      if (dir) gaps.add(dir);
      dirs.set(key, dir ?? gaps.takeLargest());
    }
  }
  return { dirs, reused, inserted: keys.length - reused };
}

/** The direction nearest to whoever looks first, clear of all regions; undefined when none is in front. */
function findRoomInSight(
  cap: number,
  dirs: ReadonlyMap<string, Vec3>,
  caps: ReadonlyMap<string, number>,
): Vec3 | undefined {
  const isFree = (place: Vec3) =>
    dot(place, FIRST_VIEW) > 0 &&
    viewLack(place, cap) === 0 &&
    [...dirs].every(([key, dir]) => angleBetween(place, dir) > cap + caps.get(key)! + ROOM_BETWEEN);
  return GAP_CANDIDATES.filter(isFree).reduce<Vec3 | undefined>(
    (best, place) => (best && dot(best, FIRST_VIEW) >= dot(place, FIRST_VIEW) ? best : place),
    undefined,
  );
}

/** Finds the direction furthest from all those added; what it gives counts as added. */
export function createGapFinder(isAllowed: (dir: Vec3) => boolean = () => true) {
  const candidates = GAP_CANDIDATES.filter(isAllowed);
  const nearest = new Float64Array(candidates.length).fill(Number.NEGATIVE_INFINITY);
  const add = (dir: Vec3) => {
    candidates.forEach((candidate, i) => {
      nearest[i] = Math.max(nearest[i]!, dot(candidate, dir));
    });
  };
  return {
    add,
    takeLargest(): Vec3 {
      const dir = candidates[nearest.indexOf(Math.min(...nearest))]!;
      add(dir);
      return dir;
    },
  };
}

export function isVec3(value: unknown): value is Vec3 {
  return Array.isArray(value) && value.length === 3 && value.every(Number.isFinite);
}

/** The summed weight of the links between each two domains. */
function interDomainWeights(
  edges: readonly LayoutEdge[],
  domainOf: ReadonlyMap<string, string>,
): PairMap {
  const weights: PairMap = new Map();
  for (const { source, target, weight = 1 } of edges) {
    const from = domainOf.get(source);
    const to = domainOf.get(target);
    if (from === undefined || to === undefined || from === to) continue;
    setPairWeight(weights, from, to, (known = 0) => known + weight);
  }
  return weights;
}

/**
 * Gives each domain one of as many points spread over the sphere: the best linked first, then always
 * the one most linked to those that have theirs, as near to them as a free point allows.
 */
function seedAnchorDirections(keys: readonly string[], weights: PairMap): Map<string, Vec3> {
  const free = fibonacciSphere(keys.length);
  const nearest = free.map(() => Number.NEGATIVE_INFINITY); // cosine to the nearest placed one
  const dirs = new Map<string, Vec3>();
  const pull = new Map(keys.map((key) => [key, 0])); // of the placed ones
  const total = (key: string) => sum(weights.get(key)?.values());
  const take = (key: string, point: number) => {
    const dir = free[point]!;
    free.splice(point, 1);
    nearest.splice(point, 1);
    free.forEach((other, i) => {
      nearest[i] = Math.max(nearest[i]!, dot(other, dir));
    });
    dirs.set(key, dir);
    pull.delete(key);
    for (const [other, weight] of weights.get(key) ?? []) {
      if (pull.has(other)) pull.set(other, pull.get(other)! + weight);
    }
  };

  const first = keys.toSorted((a, b) => total(b) - total(a) || compareIds(a, b))[0];
  if (first !== undefined) take(first, 0);
  while (pull.size > 0) {
    const [key, strongest] = [...pull].reduce((best, next) => (next[1] > best[1] ? next : best));
    if (strongest === 0) {
      take(key, nearest.indexOf(Math.min(...nearest)));
      continue;
    }
    const linked = [...weights.get(key)!].filter(([other]) => dirs.has(other));
    const costs = free.map((point) =>
      linked.reduce((cost, [other, w]) => cost + w * angleBetween(point, dirs.get(other)!), 0),
    );
    take(key, costs.indexOf(Math.min(...costs)));
  }
  return dirs;
}

function sum(values: Iterable<number> = []): number {
  let total = 0;
  for (const value of values) total += value;
  return total;
}
