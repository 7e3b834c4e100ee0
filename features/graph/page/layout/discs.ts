// Many islets on one region: discs that settle against each other inside its rim.

import { SCENE_CONSTANTS } from '../constants.ts';
import { directionAt, GOLDEN_ANGLE, hashFraction, scale, type Vec3 } from './geometry.ts';
import { byDegree } from './graph.ts';
import type { DomainCap, PlacedIslet } from './islet-caps.ts';
import type { DomainNotes } from './islet-context.ts';
import { type IsletRecord, planIslets, type Tier } from './islets.ts';

const { BODY_SHELL_R, TIER_OFFSETS } = SCENE_CONSTANTS;
const STEPS = 320;
/** Discs keep a tenth of their size between them. */
const SPACING = 1.1;

interface Disc {
  x: number;
  y: number;
  r: number;
}

/** Where the islets and notes of a region of the atlas lie. */
export function placeRegionIslets(
  notes: DomainNotes,
  cap: DomainCap,
  cached: unknown,
): {
  tiers: Map<string, Tier>;
  homes: Map<string, Vec3>;
  islets?: PlacedIslet[];
  isletRecord: IsletRecord | null;
} {
  const { plan, plainTiers, degree } = planIslets(notes, cached, 'fine');
  const orders = plan?.orders ?? handfuls(notes.ids.toSorted(byDegree(degree)));
  const discs = settleDiscs(
    orders.map(({ length }) => length),
    cap.phi,
  );
  const homes = new Map<string, Vec3>();
  orders.forEach((order, k) => {
    const { x, y, r } = discs[k]!;
    const blur = (1.5 * r) / Math.sqrt(order.length);
    order.forEach((id, j) => {
      // Dense in the middle, where the best linked notes also stand a little higher.
      const rank = (plan ? j : j + 0.7) / order.length;
      const reach = r * rank ** 0.6;
      const jitter = (tag: string) => (j === 0 ? 0 : (hashFraction(id, tag) - 0.5) * blur);
      const across = x + reach * Math.cos(j * GOLDEN_ANGLE) + jitter('arc');
      const along = y + reach * Math.sin(j * GOLDEN_ANGLE) + jitter('rad');
      const height =
        TIER_OFFSETS[2] * (1 - rank) ** 2 + (j === 0 ? 0 : hashFraction(id, 'alt') * 9);
      homes.set(id, pointOn(cap, across, along, BODY_SHELL_R + height));
    });
  });
  const islets = plan?.islets.map((islet, k) => ({
    ...islet,
    center: homes.get(islet.hubId)!,
    psi: discs[k]!.r,
  }));
  const tiers = plan?.tiers ?? plainTiers;
  return { tiers, homes, ...(islets && { islets }), isletRecord: plan?.record ?? null };
}

/** Notes that nothing divides still lie in heaps that the eye can hold. */
function handfuls(ids: readonly string[]): string[][] {
  const count = Math.max(1, Math.round(ids.length ** 0.42 / 1.5));
  const size = Math.ceil(ids.length / count);
  return Array.from({ length: count }, (_, i) => ids.slice(i * size, (i + 1) * size));
}

/** The point at two angles across the region's middle. */
function pointOn({ dir, basis }: DomainCap, across: number, along: number, distance: number): Vec3 {
  const azimuth = Math.atan2(along, across);
  return scale(directionAt(dir, basis, Math.hypot(across, along), azimuth), distance);
}

/** Discs for groups of these sizes, none over another, together as wide as `rim`. */
function settleDiscs(sizes: readonly number[], rim: number): Disc[] {
  const discs = sizes.map((size, i): Disc => {
    const from = Math.sqrt(i) * 9;
    const [x, y] = [from * Math.cos(i * GOLDEN_ANGLE), from * Math.sin(i * GOLDEN_ANGLE)];
    return { x, y, r: Math.sqrt(size) + 1.2 };
  });
  const reach = ({ x, y, r }: Disc) => Math.hypot(x, y) + r;
  for (let step = 0; step < STEPS; step++) {
    for (const a of discs) for (const b of discs) if (a !== b) pushApart(a, b);
    const far = discs.reduce((a, b) => (reach(b) > reach(a) ? b : a));
    const pull = 0.3 / (Math.hypot(far.x, far.y) || 1);
    const [x, y] = [far.x * pull, far.y * pull];
    const squeeze = step < STEPS * 0.8 ? 0.985 : 1;
    for (const disc of discs) {
      disc.x = (disc.x - x) * squeeze;
      disc.y = (disc.y - y) * squeeze;
    }
  }
  const unit = rim / Math.max(...discs.map(reach));
  return discs.map(({ x, y, r }) => ({ x: x * unit, y: y * unit, r: r * unit }));
}

/** The smaller disc gives way more. */
function pushApart(a: Disc, b: Disc): void {
  const [x, y] = [b.x - a.x, b.y - a.y];
  const apart = Math.hypot(x, y) || 1;
  const lack = (a.r + b.r) * SPACING - apart;
  if (lack <= 0) return;
  const push = (lack * 0.4) / apart / (a.r + b.r);
  a.x -= x * push * b.r;
  a.y -= y * push * b.r;
  b.x += x * push * a.r;
  b.y += y * push * a.r;
}
