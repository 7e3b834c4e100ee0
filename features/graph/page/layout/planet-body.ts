// The body of a planet: its islets are caps on a ball, the larger ones moons around it.

import { compareIds } from '#base/common/compare-ids.ts';
import { type PlanetPolicy, SCENE_CONSTANTS } from '../constants.ts';
import { capAngleFor, resolveCapOverlaps } from './caps.ts';
import { createGapFinder } from './directions.ts';
import {
  addScaled,
  angleBetween,
  fibonacciSphere,
  hubSpiral,
  normalize,
  rotateBasis,
  scale,
  type Vec3,
} from './geometry.ts';
import { byDegree } from './graph.ts';
import type { DomainCap, PlacedIslet } from './islet-caps.ts';
import type { DomainNotes, Islet } from './islet-context.ts';
import { type IsletPlan, type IsletRecord, planIslets, type Tier } from './islets.ts';
import { isMoonSized, type PlanetBodyRecord } from './planets.ts';

const { BODY_SHELL_R, CAP_MAX, TERRA_SHELL_R, TIER_OFFSETS } = SCENE_CONSTANTS;

export interface Planet {
  center: Vec3;
  radius: number;
  /** From its middle to the far side of its outermost moon. */
  systemRadius: number;
  /** Below 1 when it had to shrink to fit. */
  scale: number;
  /** The point that faces the core. */
  pole: Vec3;
  orbit: { y: number; radius: number };
  calottes: Calotte[];
  moons: number;
}

export interface Calotte {
  key: string;
  dir: Vec3;
  cap: number;
  /** `dock` and `port` are where planet and moon face each other. */
  moon: { center: Vec3; radius: number; cap: number; dock: Vec3; port: Vec3 } | null;
}

export interface PlanetIslet extends PlacedIslet {
  body: {
    center: Vec3;
    radius: number;
    axis: Vec3;
    moon: boolean;
    /** Where the line from the domain's hub arrives. */
    trunkFrom: Vec3;
    /** The planet has no other islet. */
    sole: boolean;
  };
}

export interface PlacedPlanet {
  planet: Planet;
  homes: Map<string, Vec3>;
  tiers: Map<string, Tier>;
  islets: PlanetIslet[];
  isletRecord: IsletRecord | null;
  record: PlanetBodyRecord;
}

export function buildPlanet(
  notes: DomainNotes,
  { label, ...cap }: DomainCap & { label: string },
  cached: { islets: unknown; body: PlanetBodyRecord | undefined },
  { frozen, policy }: { frozen: boolean; policy: PlanetPolicy },
): PlacedPlanet {
  const { plan, plainTiers, degree } = planIslets(notes, cached.islets);
  const divided = frozen && cached.body?.order ? null : plan;
  const { islets, orders } =
    divided ?? soleIslet(label, keptOrder(notes.ids, degree, cached.body?.order));
  const tiers = divided?.tiers ?? plainTiers;
  const sizes = orders.map(({ length }) => length);
  const total = notes.ids.length;

  const local = localDirections(
    islets.map(({ key }) => key),
    cached.body,
  );
  const [u, v] = cap.basis;
  const dirs = local.map(([x, y, z]) =>
    normalize(addScaled(addScaled(scale(u, x), cap.dir, y), v, z)),
  );
  const { caps } = resolveCapOverlaps(
    dirs,
    sizes.map((size) => capAngleFor(size / total)),
  );
  const isMoon = chooseMoons(islets, sizes, total, cached.body, { frozen, policy });
  const shape = fitSystem(total, sizes, caps, isMoon, cap.phi, policy);

  const center = scale(cap.dir, policy.orbitR);
  const pole = addScaled(center, cap.dir, -shape.radius);
  const homes = new Map<string, Vec3>();
  const calottes: Calotte[] = [];
  const placed = islets.map((islet, k): PlanetIslet => {
    const axis = dirs[k]!;
    const basis = rotateBasis(cap.dir, cap.basis, axis, angleBetween(cap.dir, axis));
    const moon = isMoon[k]
      ? moonAt(center, axis, shape, shape.orbits[k]!, sizes[k]! / total)
      : null;
    const body = moon ?? { center, radius: shape.radius, cap: caps[k]! };
    hubSpiral(sizes[k]!, axis, basis, body.cap).forEach((dir, i) => {
      const id = orders[k]![i]!;
      const reach = body.radius + tierLift(tiers.get(id) ?? 1, body.radius);
      homes.set(id, addScaled(body.center, dir, reach));
    });
    calottes.push({ key: islet.key, dir: axis, cap: caps[k]!, moon });
    return {
      ...islet,
      center: homes.get(islet.hubId)!,
      psi: body.cap,
      body: {
        center: body.center,
        radius: body.radius,
        axis,
        moon: moon !== null,
        trunkFrom: moon?.port ?? pole,
        sole: divided === null,
      },
    };
  });
  const moons = calottes.filter(({ moon }) => moon).map(({ key }) => key);
  const record: PlanetBodyRecord = {
    dirs: Object.fromEntries(islets.map(({ key }, k) => [key, local[k]!])),
    moons,
  };
  if (!divided) record.order = [...orders[0]!];
  const planet: Planet = {
    center,
    radius: shape.radius,
    systemRadius: shape.systemRadius,
    scale: shape.scale,
    pole,
    orbit: { y: center[1], radius: Math.hypot(center[0], center[2]) },
    calottes,
    moons: moons.length,
  };
  return { planet, homes, tiers, islets: placed, isletRecord: divided?.record ?? null, record };
}

/** Well linked notes stand a little above the surface. */
function tierLift(tier: Tier, radius: number): number {
  return (TIER_OFFSETS[tier - 1]! * radius) / BODY_SHELL_R;
}

function soleIslet(name: string, order: string[]): Pick<IsletPlan, 'islets' | 'orders'> {
  const islet: Islet = {
    key: '',
    name,
    ids: order.toSorted(compareIds),
    hubId: order[0]!,
    keyIds: [],
    source: 'links',
  };
  return { islets: [islet], orders: [order] };
}

/** As before, new notes last; without a past, the best linked first. */
function keptOrder(
  ids: readonly string[],
  degree: (id: string) => number,
  previous: readonly string[] = [],
): string[] {
  const members = new Set(ids);
  const kept = previous.filter((id) => members.has(id));
  if (kept.length === 0) return ids.toSorted(byDegree(degree));
  return [...new Set([...kept, ...ids.toSorted(compareIds)])];
}

function localDirections(keys: readonly string[], body: PlanetBodyRecord | undefined): Vec3[] {
  const known = new Map(Object.entries(body?.dirs ?? {}));
  const dirs = new Map(keys.flatMap((key) => (known.has(key) ? [[key, known.get(key)!]] : [])));
  if (dirs.size === 0) return keys.length === 1 ? [[0, 1, 0]] : fibonacciSphere(keys.length);
  const gaps = createGapFinder();
  for (const dir of dirs.values()) gaps.add(dir);
  for (const key of keys.toSorted(compareIds))
    if (!dirs.has(key)) dirs.set(key, gaps.takeLargest());
  return keys.map((key) => dirs.get(key)!);
}

/** At least one islet stays on the planet. */
function chooseMoons(
  islets: readonly Islet[],
  sizes: readonly number[],
  total: number,
  body: PlanetBodyRecord | undefined,
  { frozen, policy }: { frozen: boolean; policy: PlanetPolicy },
): boolean[] {
  if (islets.length === 1) return [false];
  const isMoon = islets.map(({ key }, k) => {
    const was = body?.moons.includes(key) === true;
    return frozen && body ? was : isMoonSized(sizes[k]!, total, was, policy);
  });
  if (isMoon.every(Boolean)) {
    const [largest] = islets
      .map(({ key }, k) => ({ key, k }))
      .sort((a, b) => sizes[b.k]! - sizes[a.k]! || compareIds(a.key, b.key));
    isMoon[largest!.k] = false;
  }
  return isMoon;
}

interface SystemShape {
  radius: number;
  systemRadius: number;
  scale: number;
  /** How far each islet's moon is from the planet's middle; 0 for those that are none. */
  orbits: number[];
}

/** As large as its notes ask, unless it would touch a neighbour or the sphere. */
function fitSystem(
  total: number,
  sizes: readonly number[],
  caps: readonly number[],
  isMoon: readonly boolean[],
  phi: number,
  policy: PlanetPolicy,
): SystemShape {
  const measure = (factor: number): SystemShape => {
    const radiusOf = (notes: number) => factor * policy.radiusK * Math.sqrt(notes);
    const radius = radiusOf(total);
    let systemRadius = radius + tierLift(3, radius);
    const orbits = sizes.map((size, k) => {
      if (!isMoon[k]) return 0;
      const moon = radiusOf(size);
      const reach = moon + tierLift(3, moon);
      const apart = radius + factor * policy.moonGap + moon;
      const orbit = Math.max(apart, reach / Math.sin(Math.max(1e-6, caps[k]!)));
      systemRadius = Math.max(systemRadius, orbit + reach);
      return orbit;
    });
    return { radius, systemRadius, scale: factor, orbits };
  };
  const { systemRadius } = measure(1);
  const across = policy.orbitR * Math.sin(Math.min(Math.PI / 2, phi));
  const deep = policy.orbitR - TERRA_SHELL_R - policy.sphereGap;
  return measure(Math.min(1, across / systemRadius, deep / systemRadius));
}

function moonAt(
  planet: Vec3,
  axis: Vec3,
  { radius: planetRadius }: SystemShape,
  orbit: number,
  share: number,
): NonNullable<Calotte['moon']> {
  const radius = planetRadius * Math.sqrt(share);
  const center = addScaled(planet, axis, orbit);
  return {
    center,
    radius,
    cap: CAP_MAX,
    dock: addScaled(planet, axis, planetRadius),
    port: addScaled(center, axis, -radius),
  };
}
