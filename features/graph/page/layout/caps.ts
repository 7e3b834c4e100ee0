// How much of the sphere each domain takes: its share of the notes, without touching another.

import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from './geometry.ts';
import { angleBetween } from './geometry.ts';

const { CAP_MAX, CAP_MIN, CAP_AREA_SCALE } = SCENE_CONSTANTS;
const MOST_PASSES = 12;
/** A region that comes later may touch its neighbours, but one sees it. */
const LEAST_CAP = 0.04;

/** Half the angle of the cap for a share of all notes, from 0 to 1. */
export function capAngleFor(share: number): number {
  const cosine = 1 - 2 * CAP_AREA_SCALE * Math.max(0, Math.min(1, share));
  return Math.max(CAP_MIN, Math.min(CAP_MAX, Math.acos(cosine)));
}

/** Shrinks caps until none overlaps another: first those that do, in the end all alike. */
export function resolveCapOverlaps(
  dirs: readonly Vec3[],
  given: readonly number[],
): { caps: number[]; globalShrink: number; minPairAngle: number } {
  let caps = [...given];
  const pairs: { i: number; j: number; angle: number }[] = [];
  let minPairAngle = Math.PI;
  for (let i = 0; i < dirs.length; i++) {
    for (let j = i + 1; j < dirs.length; j++) {
      const angle = angleBetween(dirs[i]!, dirs[j]!);
      minPairAngle = Math.min(minPairAngle, angle);
      if (angle < given[i]! + given[j]!) pairs.push({ i, j, angle }); // caps never grow
    }
  }
  const room = ({ i, j, angle }: (typeof pairs)[number]) => {
    const needed = caps[i]! + caps[j]!;
    return needed > 1e-9 ? Math.min(1, angle / needed) : 1;
  };
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    const factors = caps.map(() => 1);
    for (const pair of pairs) {
      const factor = room(pair);
      factors[pair.i] = Math.min(factors[pair.i]!, factor);
      factors[pair.j] = Math.min(factors[pair.j]!, factor);
    }
    if (factors.every((factor) => factor === 1)) break;
    caps = caps.map((cap, i) => cap * factors[i]!);
  }
  const globalShrink = pairs.reduce((least, pair) => Math.min(least, room(pair)), 1);
  return { caps: caps.map((cap) => cap * globalShrink), globalShrink, minPairAngle };
}

/** Caps as wide as they may be beside those that stay as they are (`kept`; undefined for the others). */
export function fitCaps(
  dirs: readonly Vec3[],
  wanted: readonly number[],
  kept: readonly (number | undefined)[],
): ReturnType<typeof resolveCapOverlaps> {
  const free = dirs.flatMap((dir, i) => {
    if (kept[i] !== undefined) return [];
    const room = kept.map((cap, j) =>
      cap === undefined ? Number.POSITIVE_INFINITY : angleBetween(dir, dirs[j]!) - cap,
    );
    return { i, dir, cap: Math.max(LEAST_CAP, Math.min(wanted[i]!, ...room)) };
  });
  const fitted = resolveCapOverlaps(
    free.map(({ dir }) => dir),
    free.map(({ cap }) => cap),
  );
  const caps = kept.map((cap) => cap ?? 0);
  for (const [k, { i }] of free.entries()) caps[i] = fitted.caps[k]!;
  return { ...fitted, caps };
}
