// The shapes of links: each a curve that leaves its first end and arrives at its second one with a
// handle. The handles are all that is kept; where the ends are, shaders know.

import type { Vec3 } from '../layout/geometry.ts';
import { addScaled, distance, normalize, scale } from '../layout/geometry.ts';

export interface Curve {
  /** From the first end to its control point. */
  bendFrom: Vec3;
  /** From the second end to its control point. */
  bendTo: Vec3;
}

export const STRAIGHT: Curve = { bendFrom: [0, 0, 0], bendTo: [0, 0, 0] };

const BRANCH_DIP = 0.12;

/** Grows out of the hub along `dir`, and into the islet from below. */
export function trunkCurve(from: Vec3, dir: Vec3, to: Vec3, body: Vec3): Curve {
  const length = distance(from, to);
  const up = normalize(addScaled(to, body, -1));
  return { bendFrom: scale(dir, length * 0.34), bendTo: scale(up, length * -0.3) };
}

/** Leaves `from` along `dir`, and reaches a point of a planet or moon from outside. */
export function cordCurve(from: Vec3, dir: Vec3, to: Vec3, body: Vec3): Curve {
  const length = distance(from, to);
  const out = normalize(addScaled(to, body, -1));
  return { bendFrom: scale(dir, length * 0.34), bendTo: scale(out, length * 0.3) };
}

/** From the hub of an islet to one of its notes, a little sunk toward the body on which they lie. */
export function branchCurve(from: Vec3, to: Vec3, body: Vec3): Curve {
  return bowedCurve(from, to, body, -BRANCH_DIP);
}

/**
 * An arc whose middle lies off the straight line, away from `body`, by a share of its length. Written
 * out: a start bends tens of thousands.
 */
export function bowedCurve([fx, fy, fz]: Vec3, [tx, ty, tz]: Vec3, body: Vec3, bow: number): Curve {
  const [mx, my, mz] = [(fx + tx) / 2, (fy + ty) / 2, (fz + tz) / 2];
  let [x, y, z] = [mx - body[0], my - body[1], mz - body[2]];
  const away = Math.sqrt(x * x + y * y + z * z);
  if (away <= 0.001) [x, y, z] = [0, 1, 0];
  const length = Math.sqrt((tx - fx) ** 2 + (ty - fy) ** 2 + (tz - fz) ** 2);
  const reach = (2 * bow * length) / (away > 0.001 ? away : 1);
  const [cx, cy, cz] = [mx + x * reach, my + y * reach, mz + z * reach];
  const share = 2 / 3;
  return {
    bendFrom: [(cx - fx) * share, (cy - fy) * share, (cz - fz) * share],
    bendTo: [(cx - tx) * share, (cy - ty) * share, (cz - tz) * share],
  };
}

/** The arc drawn toward a single control point. */
export function arcThrough(from: Vec3, to: Vec3, control: Vec3): Curve {
  return {
    bendFrom: scale(addScaled(control, from, -1), 2 / 3),
    bendTo: scale(addScaled(control, to, -1), 2 / 3),
  };
}
