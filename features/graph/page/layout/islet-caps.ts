// The islets of a domain on its cap: each a small disc of its own near the rim, its hub in the middle.

import { SCENE_CONSTANTS } from '../constants.ts';
import {
  angleBetween,
  type Basis,
  capSolidAngle,
  directionAt,
  distance,
  hubSpiral,
  rotateBasis,
  scale,
  type Vec3,
} from './geometry.ts';
import type { DomainNotes, Islet } from './islet-context.ts';
import { type IsletRecord, planIslets, type Tier } from './islets.ts';

const { BODY_SHELL_R, TIER_OFFSETS, TIER_SIZES } = SCENE_CONSTANTS;

/** Shares of the cap's angle: the hole around its middle, the gap around each islet. */
const HOLE = 0.16;
const GAP = 0.05;
/** Islets cover this share of the ring at most. */
const MOST_COVERAGE = 0.36;
/** Two notes of an islet keep this far apart, else the domain stays whole; a known plan may be denser. */
const LEAST_DISTANCE = 2 * TIER_SIZES[2];
const LEAST_DISTANCE_WARM = 0.8 * LEAST_DISTANCE;

export interface PlacedIslet extends Islet {
  /** Where its hub stands. */
  center: Vec3;
  /** Half the angle of its cap. */
  psi: number;
}

export interface DomainCap {
  dir: Vec3;
  basis: Basis;
  /** Half the angle of the domain's cap. */
  phi: number;
}

/** `placed` is null for a domain that stays whole. */
export function placeDomainIslets(
  notes: DomainNotes,
  cap: DomainCap,
  cached: unknown,
): {
  tiers: Map<string, Tier>;
  placed: { islets: PlacedIslet[]; homes: Map<string, Vec3>; record: IsletRecord } | null;
} {
  const { plan, plainTiers } = planIslets(notes, cached);
  if (!plan) return { tiers: plainTiers, placed: null };
  const { dirs, centers, psis } = placeIsletsOnCap(plan.orders, cap);
  const homes = new Map<string, Vec3>();
  for (const [id, dir] of dirs) {
    homes.set(id, scale(dir, BODY_SHELL_R + TIER_OFFSETS[plan.tiers.get(id)! - 1]!));
  }
  const least = plan.warm ? LEAST_DISTANCE_WARM : LEAST_DISTANCE;
  const isCrowded = plan.orders.some((order) => hasCloserPair(order, homes, least));
  if (isCrowded) return { tiers: plainTiers, placed: null };
  const islets = plan.islets.map((islet, k) => ({
    ...islet,
    center: homes.get(islet.hubId) ?? centers[k]!,
    psi: psis[k]!,
  }));
  return { tiers: plan.tiers, placed: { islets, homes, record: plan.record } };
}

function placeIsletsOnCap(
  orders: readonly (readonly string[])[],
  cap: DomainCap,
): { dirs: Map<string, Vec3>; centers: Vec3[]; psis: number[] } {
  const sizes = orders.map(({ length }) => length);
  let packing = packIsletCaps(cap, sizes, MOST_COVERAGE);
  if (!packing.ok) {
    let [low, high] = [0, MOST_COVERAGE];
    for (let step = 0; step < 40; step++) {
      const middle = (low + high) / 2;
      if (packIsletCaps(cap, sizes, middle).ok) low = middle;
      else high = middle;
    }
    packing = packIsletCaps(cap, sizes, low);
  }
  const { centers, psis, rhos } = packing;
  const dirs = new Map<string, Vec3>();
  orders.forEach((order, k) => {
    const basis = rotateBasis(cap.dir, cap.basis, centers[k]!, rhos[k]!);
    const spiral = hubSpiral(order.length, centers[k]!, basis, psis[k]!);
    order.forEach((id, i) => {
      dirs.set(id, spiral[i]!);
    });
  });
  return { dirs, centers, psis };
}

/** Discs along the rim of the cap, each as large as its share of the notes. */
function packIsletCaps({ dir, basis, phi }: DomainCap, sizes: readonly number[], coverage: number) {
  const gap = GAP * phi;
  const inner = HOLE * phi + gap;
  const ring = capSolidAngle(phi - gap) - capSolidAngle(inner);
  const total = sizes.reduce((sum, size) => sum + size, 0);
  const psis = sizes.map((size) => {
    const cosine = 1 - (coverage * ring * size) / total / (2 * Math.PI);
    return Math.acos(Math.max(-1, Math.min(1, cosine)));
  });
  const rhos = psis.map((psi) => phi - gap - psi);
  const centers = rhos.map((rho, k) =>
    directionAt(dir, basis, rho, Math.PI / 2 + (2 * Math.PI * k) / sizes.length),
  );
  const ok =
    psis.every((psi, k) => rhos[k]! >= inner + psi) &&
    centers.every((a, i) =>
      centers.every((b, j) => j <= i || angleBetween(a, b) >= psis[i]! + psis[j]! + gap - 1e-12),
    );
  return { ok, centers, psis, rhos };
}

function hasCloserPair(
  ids: readonly string[],
  homes: ReadonlyMap<string, Vec3>,
  least: number,
): boolean {
  const points = ids.map((id) => homes.get(id)!);
  return points.some((a, i) => points.slice(i + 1).some((b) => distance(a, b) < least));
}
