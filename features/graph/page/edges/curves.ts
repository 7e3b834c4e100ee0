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

/** An arc whose middle lies off the straight line, away from `body`, by a share of its length. */
export function bowedCurve(from: Vec3, to: Vec3, body: Vec3, bow: number): Curve {
  const middle = scale(addScaled(from, to, 1), 0.5);
  const away = addScaled(middle, body, -1);
  const out = Math.hypot(...away) > 0.001 ? normalize(away) : ([0, 1, 0] as const);
  return arcThrough(from, to, addScaled(middle, out, 2 * bow * distance(from, to)));
}

/** The arc drawn toward a single control point. */
export function arcThrough(from: Vec3, to: Vec3, control: Vec3): Curve {
  return {
    bendFrom: scale(addScaled(control, from, -1), 2 / 3),
    bendTo: scale(addScaled(control, to, -1), 2 / 3),
  };
}
