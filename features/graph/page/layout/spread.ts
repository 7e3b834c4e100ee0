// Keeps regions apart, and out of the latitudes through which one looks at the core.

import type { Vec3 } from './geometry.ts';
import { addScaled, angleBetween, dot, normalize } from './geometry.ts';

/** Radians that stay free between two rims, where there is room. */
const LEAST_GAP = 0.13;
/** The band of latitudes kept free, from the rim of the lower regions to that of the upper ones. */
const FREE_BAND = { from: 0.2, to: 0.56 };
const MOST_STEPS = 600;
/** Pairs looked at, all steps together: a thousand regions come out less even, but at once. */
const MOST_PAIRS = 3e7;
/** Where the camera stands at first, seen from above. */
export const FIRST_VIEW: Vec3 = normalize([1, 0, 1]);
/** Regions drift there while they have room, the larger ones faster; in the last steps they settle. */
const DRIFT = 0.03;
const LAST_STEPS = 200;

export interface Spot {
  dir: Vec3;
  /** Half the angle of its cap. */
  cap: number;
}

/** How wide a region is: its notes against those of the largest one, all within the room there is. */
export function regionCaps(sizes: readonly number[], isLarge: boolean): number[] {
  const largest = Math.max(1, ...sizes);
  const caps = sizes.map((size) => 0.075 + (isLarge ? 0.47 : 0.3) * Math.sqrt(size / largest));
  const area = caps.reduce((sum, cap) => sum + (cap + LEAST_GAP / 2) ** 2, 0) / 4;
  const fill = Math.min(1, Math.sqrt(0.5 / area));
  return caps.map((cap) => cap * fill);
}

/** Moves regions that touch or stand in the view, and turns as many notes as possible to the viewer. */
export function spreadRegions(given: readonly Spot[]): Vec3[] {
  const caps = given.map(({ cap }) => cap);
  const gap = Math.max(LEAST_GAP, 0.75 - 0.15 * caps.reduce((sum, cap) => sum + cap, 0));
  const dirs = given.map(({ dir }) => dir);
  const steps = Math.min(MOST_STEPS, Math.ceil(MOST_PAIRS / dirs.length ** 2));
  // An angle costs more than the rest: most pairs are seen to be far apart without it.
  const widest = Math.cos(Math.min(Math.PI, 2 * Math.max(...caps) + gap));
  for (let step = 0, moved = true; moved && step < steps; step++) {
    const drift = step < steps - LAST_STEPS ? DRIFT : 0;
    moved = drift > 0;
    for (let i = 0; i < dirs.length; i++) {
      for (let j = i + 1; j < dirs.length; j++) {
        const a = dirs[i]!;
        const b = dirs[j]!;
        if (dot(a, b) < widest) continue;
        const wanted = caps[i]! + caps[j]!;
        const lack = wanted + gap - angleBetween(a, b);
        if (lack <= 1e-3) continue;
        const away = normalize(addScaled(a, b, -1));
        const push = (lack * 0.25) / wanted;
        dirs[i] = normalize(addScaled(a, away, push * caps[j]!));
        dirs[j] = normalize(addScaled(b, away, -push * caps[i]!));
        moved = true;
      }
    }
    dirs.forEach((dir, i) => {
      const lack = viewLack(dir, caps[i]!);
      if (Math.abs(lack) > 1e-3) moved = true;
      const risen = addScaled(dir, [0, 1, 0], 0.2 * lack);
      dirs[i] = normalize(addScaled(risen, FIRST_VIEW, drift * caps[i]!));
    });
  }
  return turnToView(dirs, caps);
}

/** How far a region must rise (or sink, below 0) to leave the band free. */
export function viewLack(dir: Vec3, cap: number): number {
  const latitude = Math.asin(Math.max(-1, Math.min(1, dir[1])));
  const isUpper = latitude > (FREE_BAND.from + FREE_BAND.to) / 2;
  return isUpper
    ? Math.max(0, FREE_BAND.to + cap - latitude)
    : Math.min(0, FREE_BAND.from - cap - latitude);
}

function turnToView(dirs: readonly Vec3[], caps: readonly number[]): Vec3[] {
  const middle = dirs.reduce<Vec3>((sum, dir, i) => addScaled(sum, dir, caps[i]! ** 2), [0, 0, 0]);
  const turn = Math.atan2(FIRST_VIEW[2], FIRST_VIEW[0]) - Math.atan2(middle[2], middle[0]);
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  return dirs.map(([x, y, z]) => [x * cos - z * sin, y, x * sin + z * cos]);
}
