// How a region grows: trunks from its hub to its islets, branches from there to the notes, and faint
// threads to notes that are still to be linked.

import type { RegionRecord } from '../labels/regions.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { addScaled, distance } from '../layout/geometry.ts';
import { INK } from '../light/inks.ts';
import { branchCurve, cordCurve, emptyCurve, STRAIGHT, trunkCurve } from './curves.ts';
import type { Fan, Trees } from './forest.ts';
import { type LinkLook, LinkTable } from './links.ts';

export interface TreeInput {
  regions: readonly RegionRecord[];
  /** The row of a note in the table that shaders read; undefined for notes that are not there. */
  rowOf(id: string): number | undefined;
  homeOf(id: string): Vec3;
  isLinked(a: string, b: string): boolean;
  inkOf(regionKey: string): number;
  /** Numbers the centres of planets and moons. */
  bodyOf(center: Vec3): number;
  /** The first row after those of the notes: points without a note take theirs from there. */
  firstFreeRow: number;
}

const ORIGIN: Vec3 = [0, 0, 0];
const TRUNK_POINTS = 20;
/** Smooth from near, as long as there are few enough. */
const BRANCH_POINTS = 7;
const BRANCH_POINTS_OF_MANY = 3;
const MANY_BRANCHES = 4000;
/** Of a region without islets that has many notes. */
const FAN_POINTS = 6;
const MANY_NOTES = 80;
/** Faint at the hub, but never nothing: a link with an end that cannot be seen is not drawn. */
const FRINGE_ALPHA = [0.06, 0.3] as const;
/** Where more threads than this leave the hub their light adds up: they begin on their way instead. */
const FEW_THREADS = 40;
const CROWDED_FROM = 0.65;

/** `points` are the places of the rows that the links use besides those of notes. */
export function growTrees(input: TreeInput): Trees & { points: number[] } {
  const links = new LinkTable(input.firstFreeRow * 1.2);
  const fans: Fan[] = [];
  const points: number[] = [];
  const largest = Math.max(1, ...input.regions.map(({ notes }) => notes));
  const addPoint = (point: Vec3) => {
    points.push(...point);
    return input.firstFreeRow + points.length / 3 - 1;
  };
  for (const [number, region] of input.regions.entries()) {
    growTree(input, region, number, largest, { links, fans }, addPoint);
  }
  return { links, fans, points };
}

function growTree(
  { rowOf, homeOf, isLinked, inkOf, bodyOf, firstFreeRow: notes }: TreeInput,
  { key, dir, position, hubId, islets, bodyIds, fringeIds, planet }: RegionRecord,
  region: number,
  largest: number,
  { links, fans }: { links: LinkTable; fans: Fan[] },
  addPoint: (point: Vec3) => number,
): void {
  const ink = inkOf(key);
  const hubRow = hubId === null ? undefined : rowOf(hubId);
  const hub = hubRow ?? addPoint(position);
  const branchPoints = notes > MANY_BRANCHES ? BRANCH_POINTS_OF_MANY : BRANCH_POINTS;

  const curve = emptyCurve();
  for (const { hubId: isletHub, ids, body } of islets) {
    const middle = rowOf(isletHub);
    if (middle === undefined) continue;
    const to = homeOf(isletHub);
    const center = body?.center ?? ORIGIN;
    const common = { ink, region, body: body ? bodyOf(center) : 0 };
    const way = body?.moon ? body.axis : dir;
    const start = body ? addPoint(body.trunkFrom) : hub;
    links.add(start, middle, trunkCurve(body?.trunkFrom ?? position, way, to, center), {
      ...common,
      points: TRUNK_POINTS,
      width: 1.1 + 0.8 * Math.sqrt(ids.length / largest),
      alpha: [0.2, 0.8],
      tone: [0, 0.7],
    });
    const branch: LinkLook = {
      ...common,
      points: branchPoints,
      width: 1,
      alpha: [Math.min(0.4, 4 / ids.length), 0.3],
      tone: [0.35, 0.9],
    };
    const fan = { from: links.count, to: 0, middle: to, radius: 0, body: center };
    for (const id of ids) {
      const row = id === isletHub ? undefined : rowOf(id);
      if (row === undefined) continue;
      const end = homeOf(id);
      fan.radius = Math.max(fan.radius, distance(to, end));
      links.add(middle, row, branchCurve(to, end, center, curve), branch);
    }
    fans.push({ ...fan, to: links.count });
  }
  if (islets.length === 0) {
    for (const id of bodyIds) {
      const row = rowOf(id);
      if (row === undefined) continue;
      const strong = hubId !== null && isLinked(hubId, id);
      links.add(hub, row, trunkCurve(position, dir, homeOf(id), ORIGIN), {
        ink,
        region,
        points: bodyIds.length > MANY_NOTES ? FAN_POINTS : TRUNK_POINTS,
        width: strong ? 1.2 : 0.9,
        alpha: strong ? [0.3, 0.8] : [0.1, 0.35],
        tone: [0, 0.7],
      });
    }
  }
  const isCrowded = fringeIds.length > FEW_THREADS;
  const thread = { ink: INK.grey, region, points: 2, width: 0.8 };
  const fringe: LinkLook = { ...thread, alpha: FRINGE_ALPHA, tone: [1, 1] };
  for (const id of fringeIds) {
    const row = rowOf(id);
    if (row === undefined) continue;
    const onItsWay = () => addScaled(position, addScaled(homeOf(id), position, -1), CROWDED_FROM);
    links.add(isCrowded ? addPoint(onItsWay()) : hub, row, STRAIGHT, fringe);
  }
  if (planet) {
    const cord = { ink, region, points: 8, width: 1.3 };
    const curve = cordCurve(position, dir, planet.pole, planet.center);
    links.add(hub, addPoint(planet.pole), curve, { ...cord, alpha: [0.2, 0.7], tone: [0, 0.5] });
    for (const { dir: way, moon } of planet.calottes) {
      if (!moon) continue;
      const [from, to] = [addPoint(moon.dock), addPoint(moon.port)];
      const bend = cordCurve(moon.dock, way, moon.port, moon.center);
      links.add(from, to, bend, { ...cord, alpha: [0.4, 0.7], tone: [0.4, 0.7] });
    }
  }
}
