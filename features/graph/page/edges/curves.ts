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

/** To be written into. */
export interface OpenCurve {
  bendFrom: [number, number, number];
  bendTo: [number, number, number];
}

export function emptyCurve(): OpenCurve {
  return { bendFrom: [0, 0, 0], bendTo: [0, 0, 0] };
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
export function branchCurve(from: Vec3, to: Vec3, body: Vec3, into = emptyCurve()): Curve {
  return bowedCurve(from, to, body, -BRANCH_DIP, into);
}

/**
 * An arc whose middle lies off the straight line, away from `body`, by a share of its length. Written
 * `into` a curve that is there it leaves nothing behind: a start bends tens of thousands.
 */
export function bowedCurve(
  from: Vec3,
  to: Vec3,
  body: Vec3,
  bow: number,
  into = emptyCurve(),
): Curve {
  const x = (from[0] + to[0]) / 2;
  const y = (from[1] + to[1]) / 2;
  const z = (from[2] + to[2]) / 2;
  const away = Math.sqrt((x - body[0]) ** 2 + (y - body[1]) ** 2 + (z - body[2]) ** 2);
  const reach = 2 * bow * distance(from, to);
  const isOff = away > 0.001;
  const cx = x + (isOff ? ((x - body[0]) / away) * reach : 0);
  const cy = y + (isOff ? ((y - body[1]) / away) * reach : reach);
  const cz = z + (isOff ? ((z - body[2]) / away) * reach : 0);
  const { bendFrom, bendTo } = into;
  bendFrom[0] = ((cx - from[0]) * 2) / 3;
  bendFrom[1] = ((cy - from[1]) * 2) / 3;
  bendFrom[2] = ((cz - from[2]) * 2) / 3;
  bendTo[0] = ((cx - to[0]) * 2) / 3;
  bendTo[1] = ((cy - to[1]) * 2) / 3;
  bendTo[2] = ((cz - to[2]) * 2) / 3;
  return into;
}

/** The arc drawn toward a single control point. */
export function arcThrough(from: Vec3, to: Vec3, control: Vec3): Curve {
  return {
    bendFrom: scale(addScaled(control, from, -1), 2 / 3),
    bendTo: scale(addScaled(control, to, -1), 2 / 3),
  };
}
