// The outer belt: notes of no domain on a tilted ring, infrastructure on a ring inside it.

import { compareIds } from '#base/common/compare-ids.ts';
import type { BeltPolicy } from '../constants.ts';
import { BELT_POLICY, SCENE_CONSTANTS } from '../constants.ts';
import type { Basis, Vec3 } from './geometry.ts';
import { addScaled, cross, dot, GOLDEN_ANGLE, hashFraction, normalize, scale } from './geometry.ts';
import type { Adjacency } from './graph.ts';
import { byDegree } from './graph.ts';
import { allocateRingSlots } from './ring-slots.ts';

/** Infrastructure notes of one folder, kept together. */
export interface BeltGroup {
  key: string;
  label: string;
  ids: readonly string[];
}

export interface BeltPlacement {
  radius: number;
  /** Of the ring of infrastructure; null when there is none. */
  infraRadius: number | null;
  normal: Vec3;
  homes: Map<string, Vec3>;
  /** Linked notes that stand together. */
  clusters: string[][];
  lanes: number;
}

export function placeOuterBelt({
  members,
  adjacency,
  planetOuter,
  groups,
  policy = BELT_POLICY,
}: {
  members: readonly string[];
  adjacency: Adjacency;
  /** How far the outermost planet reaches from the core; 0 without planets. */
  planetOuter: number;
  groups: readonly BeltGroup[];
  policy?: BeltPolicy;
}): BeltPlacement {
  const { laneGap, halfWidth } = policy;
  const inner = Math.max(policy.rMin, planetOuter > 0 ? planetOuter + policy.planetGap : 0);
  const normal = beltNormal(policy);
  const frame: Frame = { normal, plane: planeBasis(normal), policy };
  const homes = new Map<string, Vec3>();

  let clear = Math.max(SCENE_CONSTANTS.SPHERE_R, planetOuter); // the belt stays outside of this
  let radius = inner;
  const stores = groups.filter(({ ids }) => ids.length > 0);
  if (stores.length > 0) {
    const items = stores.map(({ key, ids }) => ({
      key,
      ids: ids.toSorted(compareIds),
      width: Math.ceil(storeArc(ids.length, policy) / policy.slot) + 1,
    }));
    const { places, lanes } = allocateRingSlots(items, inner, policy);
    for (const { key, ids } of items) {
      const { lane, angle } = places.get(key)!;
      placeStore(homes, frame, ids, inner + lane * laneGap, angle);
    }
    const outermost = inner + (lanes - 1) * laneGap;
    clear = Math.max(clear, outermost + halfWidth);
    radius = outermost + policy.ringGap;
  }

  const components = linkComponents(members, adjacency);
  const items = components.map((ids) => {
    const breadth = (2 * policy.clusterSpacing * Math.sqrt(ids.length)) / policy.slot;
    return { key: ids[0]!, ids, width: ids.length === 1 ? 1 : Math.ceil(breadth) + 1 };
  });
  // The lanes lie around the ring's radius; when the inner one would touch something, further out.
  let ring = allocateRingSlots(items, radius, policy);
  const innermost = () => radius - ((ring.lanes - 1) / 2) * laneGap;
  const lack = () => Math.ceil(clear + halfWidth - innermost());
  while (lack() > 0) {
    radius += lack();
    ring = allocateRingSlots(items, radius, policy);
  }
  for (const { key, ids } of items) {
    const { lane, angle } = ring.places.get(key)!;
    const distance = innermost() + lane * laneGap;
    if (ids.length === 1) placeSingle(homes, frame, key, distance, angle, ring.slots);
    else placeCluster(homes, frame, linkedFirst(ids, adjacency), distance, angle);
  }
  return {
    radius,
    infraRadius: stores.length > 0 ? inner : null,
    normal,
    homes,
    clusters: components.filter(({ length }) => length > 1),
    lanes: ring.lanes,
  };
}

interface Frame {
  normal: Vec3;
  /** Two directions in the plane of the belt. */
  plane: Basis;
  policy: BeltPolicy;
}

function beltNormal({ tilt, nodeAz }: BeltPolicy): Vec3 {
  return [Math.sin(tilt) * Math.cos(nodeAz), Math.cos(tilt), Math.sin(tilt) * Math.sin(nodeAz)];
}

function planeBasis(normal: Vec3): Basis {
  const reference: Vec3 = Math.abs(normal[0]) > 0.95 ? [0, 0, 1] : [1, 0, 0];
  const first = normalize(addScaled(reference, normal, -dot(reference, normal)));
  return [first, cross(normal, first)];
}

/** The point at an angle along the ring, at a distance from the core and a height off the plane. */
function ringPoint(
  { normal, plane }: Frame,
  angle: number,
  distance: number,
  height: number,
): Vec3 {
  return addScaled(scale(ringDirection(plane, angle), distance), normal, height);
}

function ringDirection([e1, e2]: Basis, angle: number): Vec3 {
  return addScaled(scale(e1, Math.cos(angle)), e2, Math.sin(angle));
}

/** From -1 to 1, always the same for a key. */
function scatter(key: string, tag: string): number {
  return 2 * hashFraction(key, tag) - 1;
}

/** Length of ring that `notes` of infrastructure take. */
function storeArc(notes: number, { infraSpacing, halfWidth }: BeltPolicy): number {
  return (notes * infraSpacing ** 2) / (2 * halfWidth);
}

function placeStore(
  homes: Map<string, Vec3>,
  frame: Frame,
  ids: readonly string[],
  laneRadius: number,
  middle: number,
): void {
  const { halfWidth, halfHeight } = frame.policy;
  const arc = storeArc(ids.length, frame.policy);
  ids.forEach((id, j) => {
    const angle = middle + (((j + 0.5) / ids.length - 0.5) * arc) / laneRadius;
    const across = (((j + 1) * (Math.sqrt(5) - 1)) / 2) % 1;
    const distance = laneRadius + (across - 0.5) * 2 * halfWidth * 0.9;
    homes.set(id, ringPoint(frame, angle, distance, scatter(id, 'alt') * halfHeight));
  });
}

function placeSingle(
  homes: Map<string, Vec3>,
  frame: Frame,
  id: string,
  laneRadius: number,
  middle: number,
  slots: number,
): void {
  const { halfWidth, halfHeight } = frame.policy;
  const angle = middle + ((hashFraction(id, 'arc') - 0.5) * 0.4 * 2 * Math.PI) / slots;
  const distance = laneRadius + scatter(id, 'rad') * halfWidth;
  homes.set(id, ringPoint(frame, angle, distance, scatter(id, 'alt') * halfHeight));
}

/** Linked notes lie like the seeds of a sunflower, the best linked in the middle. */
function placeCluster(
  homes: Map<string, Vec3>,
  frame: Frame,
  ids: readonly string[],
  laneRadius: number,
  middle: number,
): void {
  const { halfHeight, clusterSpacing } = frame.policy;
  const key = ids.toSorted(compareIds)[0]!;
  const outward = ringDirection(frame.plane, middle);
  const along = ringDirection(frame.plane, middle + Math.PI / 2);
  const centre = ringPoint(frame, middle, laneRadius, scatter(key, 'alt') * halfHeight * 0.5);
  ids.forEach((id, j) => {
    const reach = clusterSpacing * Math.sqrt(j);
    const across = addScaled(centre, along, reach * Math.cos(j * GOLDEN_ANGLE));
    const point = addScaled(across, outward, reach * Math.sin(j * GOLDEN_ANGLE));
    homes.set(id, addScaled(point, frame.normal, scatter(id, 'alt') * halfHeight * 0.3));
  });
}

function linkedFirst(ids: readonly string[], adjacency: Adjacency): string[] {
  const inside = new Set(ids);
  const degrees = new Map(
    ids.map((id) => [id, inside.intersection(adjacency.get(id) ?? new Set()).size]),
  );
  return ids.toSorted(byDegree((id) => degrees.get(id)!));
}

/** Members joined by links, directly or through others; single notes stand alone. */
function linkComponents(members: readonly string[], adjacency: Adjacency): string[][] {
  const ids = [...new Set(members)].sort(compareIds);
  const waiting = new Set(ids);
  const components: string[][] = [];
  for (const first of ids) {
    if (!waiting.delete(first)) continue;
    const component = [first];
    for (const id of component) {
      for (const other of adjacency.get(id) ?? []) if (waiting.delete(other)) component.push(other);
    }
    components.push(component.sort(compareIds));
  }
  return components;
}
