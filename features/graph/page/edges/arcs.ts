// Links in space: arcs raised away from the core, each a little different, those between the same
// two regions drawn together, long ones fainter.

import { compareIds } from '#base/common/compare-ids.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from '../layout/geometry.ts';
import {
  addScaled,
  angleBetween,
  cross,
  distance,
  dot,
  hashFraction,
  normalize,
  scale,
} from '../layout/geometry.ts';
import { arcThrough, bowedCurve, type Curve } from './curves.ts';

const { EDGE_ARC_BUNDLE, EDGE_ARC_CLEARANCE, EDGE_ARC_HEIGHT } = SCENE_CONSTANTS;
const { EDGE_FADE_FAR, EDGE_FADE_MIN, EDGE_FADE_NEAR } = SCENE_CONSTANTS;
const { EDGE_SPREAD_MAX, EDGE_TWIST_MAX } = SCENE_CONSTANTS;
const ORIGIN: Vec3 = [0, 0, 0];
const PLAIN_BOW = 0.2;

/** What a link is called, whichever of its ends comes first. */
export function pairKey(a: string, b: string): string {
  return compareIds(a, b) < 0 ? `${a}\x01${b}` : `${b}\x01${a}`;
}

export function plainArc(from: Vec3, to: Vec3): Curve {
  return bowedCurve(from, to, ORIGIN, PLAIN_BOW);
}

/** `dirs` are the directions of the regions in which the two ends lie. */
export function spatialArc(
  from: Vec3,
  to: Vec3,
  key: string,
  dirs: readonly [Vec3 | undefined, Vec3 | undefined],
): Curve {
  const control = arcControlPoint(from, to, key);
  const bundle = bundleDirection(...dirs);
  if (!bundle) return arcThrough(from, to, control);
  const target = scale(bundle, Math.hypot(...control));
  const pulled = addScaled(control, addScaled(target, control, -1), EDGE_ARC_BUNDLE);
  return arcThrough(from, to, pulled);
}

/** How strong a link is drawn by its length. */
export function lengthFade(length: number): number {
  const share = (length - EDGE_FADE_NEAR) / (EDGE_FADE_FAR - EDGE_FADE_NEAR);
  return 1 - (1 - EDGE_FADE_MIN) * Math.max(0, Math.min(1, share));
}

/** Raised by a third of the link's length, and at least so far that the arc clears the core. */
function arcControlPoint(from: Vec3, to: Vec3, key: string): Vec3 {
  const vary = (tag: string, most: number) => (2 * hashFraction(key, tag) - 1) * most;
  const middle = scale(addScaled(from, to, 1), 0.5);
  const length = distance(from, to);
  if (length <= 1e-6) return middle;
  const along = scale(addScaled(to, from, -1), 1 / length);
  let out = addScaled(middle, along, -dot(middle, along));
  if (Math.hypot(...out) < 0.05 * length) {
    // The link passes through the core: any side will do, always the same one.
    const across = normalize(cross(along, Math.abs(along[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]));
    const angle = 2 * Math.PI * hashFraction(key, 'spin');
    out = addScaled(scale(across, Math.cos(angle)), cross(along, across), Math.sin(angle));
  }
  out = normalize(out);
  const twist = vary('twist', EDGE_TWIST_MAX);
  out = addScaled(scale(out, Math.cos(twist)), cross(along, out), Math.sin(twist));

  let height = EDGE_ARC_HEIGHT * length * (1 + vary('spread', EDGE_SPREAD_MAX));
  const clear = EDGE_ARC_CLEARANCE * Math.min(Math.hypot(...from), Math.hypot(...to));
  const lift = dot(middle, out);
  const lack = lift * lift - (dot(middle, middle) - clear * clear);
  if (lack > 0) height = Math.max(height, Math.sqrt(lack) - lift);
  return addScaled(middle, out, 2 * height);
}

/** Between two regions; undefined within one. */
function bundleDirection(a: Vec3 | undefined, b: Vec3 | undefined): Vec3 | undefined {
  if (!a || !b || angleBetween(a, b) < 1e-6) return undefined;
  const sum = addScaled(a, b, 1);
  if (dot(sum, sum) >= 1e-6) return normalize(sum);
  return normalize(cross(a, Math.abs(a[1]) >= 0.9 ? [1, 0, 0] : [0, 1, 0]));
}
