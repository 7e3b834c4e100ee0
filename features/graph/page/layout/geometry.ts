// Directions, spirals and stable fractions: what places the notes, the same on every machine.

import { fnv1a32 } from '#base/common/fnv1a.ts';

export type Vec3 = readonly [x: number, y: number, z: number];

/** Two directions across a third one, in which angles around it are measured. */
export type Basis = readonly [u: Vec3, v: Vec3];

export const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));

/** One number for a list of whole numbers. */
export function hashNumbers(numbers: ArrayLike<number>): number {
  let hash = 2166136261;
  for (let i = 0; i < numbers.length; i++) hash = Math.imul(hash ^ numbers[i]!, 16777619);
  return hash >>> 0;
}

/** A fraction from 0 to 1 that never changes for `key`; each `tag` gives an independent one. */
export function hashFraction(key: string, tag: string): number {
  return fnv1a32(`${tag}\0${key}`) / 2 ** 32;
}

export function dot(a: Vec3, b: Vec3): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

export function cross(a: Vec3, b: Vec3): Vec3 {
  return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
}

export function scale(a: Vec3, factor: number): Vec3 {
  return [a[0] * factor, a[1] * factor, a[2] * factor];
}

/** a + b × factor. */
export function addScaled(a: Vec3, b: Vec3, factor: number): Vec3 {
  return [a[0] + b[0] * factor, a[1] + b[1] * factor, a[2] + b[2] * factor];
}

export function normalize(a: Vec3): Vec3 {
  return scale(a, 1 / (Math.hypot(...a) || 1));
}

export function distance(a: Vec3, b: Vec3): number {
  return Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

/** Between two unit vectors, 0 to π. */
export function angleBetween(a: Vec3, b: Vec3): number {
  return Math.acos(Math.max(-1, Math.min(1, dot(a, b))));
}

/** The direction at `angle` from `axis`, turned by `azimuth` from u towards v. */
export function directionAt(axis: Vec3, [u, v]: Basis, angle: number, azimuth: number): Vec3 {
  const out = Math.sin(angle);
  return addScaled(
    addScaled(scale(axis, Math.cos(angle)), u, Math.cos(azimuth) * out),
    v,
    Math.sin(azimuth) * out,
  );
}

/** Points spread evenly over a sphere. */
export function fibonacciSphere(n: number, r = 1): Vec3[] {
  if (n === 1) return [[0, 0, r]];
  return Array.from({ length: Math.max(0, n) }, (_, i) => {
    const y = 1 - (2 * (i + 0.5)) / n;
    const level = Math.sqrt(Math.max(0, 1 - y * y));
    const azimuth = i * GOLDEN_ANGLE;
    return [Math.cos(azimuth) * level * r, y * r, Math.sin(azimuth) * level * r];
  });
}

export function tangentBasis(dir: Vec3): Basis {
  const u = normalize(cross(dir, Math.abs(dir[1]) < 0.95 ? [0, 1, 0] : [1, 0, 0]));
  return [u, normalize(cross(dir, u))];
}

/** Point k of n on a spiral that fills the cap of half-angle `cap` around `axis` evenly. */
export function capSpiralPoint(
  axis: Vec3,
  basis: Basis,
  k: number,
  n: number,
  cap: number,
  radius: number,
): Vec3 {
  const angle = cap * Math.sqrt((k + 0.5) / Math.max(1, n));
  return scale(directionAt(axis, basis, angle, k * GOLDEN_ANGLE), radius);
}

/** Directions for an ordered list on a cap: the first at its centre, the others in a spiral. */
export function hubSpiral(n: number, centre: Vec3, basis: Basis, cap: number): Vec3[] {
  return Array.from({ length: n }, (_, k) =>
    k === 0 ? centre : directionAt(centre, basis, cap * Math.sqrt((k + 0.5) / n), k * GOLDEN_ANGLE),
  );
}

export function rotateAroundAxis(vec: Vec3, axis: Vec3, angle: number): Vec3 {
  const cos = Math.cos(angle);
  const turned = addScaled(scale(vec, cos), cross(axis, vec), Math.sin(angle));
  return addScaled(turned, axis, dot(axis, vec) * (1 - cos));
}

/** The basis carried along the great circle from one direction to another. */
export function rotateBasis(from: Vec3, [u, v]: Basis, to: Vec3, angle: number): Basis {
  const axis = cross(from, to);
  if (Math.hypot(...axis) <= 1e-12) return [u, v];
  const unit = normalize(axis);
  return [rotateAroundAxis(u, unit, angle), rotateAroundAxis(v, unit, angle)];
}

export function capSolidAngle(angle: number): number {
  return 2 * Math.PI * (1 - Math.cos(angle));
}
