// Where the name of an islet stands: at its edge, on the side away from the middle of its region.

import type { Vec3 } from '../layout/geometry.ts';
import { addScaled, angleBetween, cross, normalize, rotateAroundAxis } from '../layout/geometry.ts';

export function rimPoint(
  { center, psi, body }: { center: Vec3; psi: number; body?: { center: Vec3 } },
  dir: Vec3,
): Vec3 {
  const origin: Vec3 = body?.center ?? [0, 0, 0];
  const out = addScaled(center, origin, -1);
  const from = normalize(out);
  const isAside = angleBetween(from, dir) > 1e-4;
  const axis = isAside
    ? cross(dir, from)
    : cross(from, Math.abs(from[1]) < 0.95 ? [0, 1, 0] : [1, 0, 0]);
  return addScaled(origin, rotateAroundAxis(out, normalize(axis), psi * 1.2), 1);
}
