// How large the universe is drawn: notes far out move the camera back, and with it all that depends
// on its distance.

import type { Vector3 } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { cross, dot, normalize, scale } from '../layout/geometry.ts';

const { SPHERE_R } = SCENE_CONSTANTS;

/** From where the universe is seen at first. */
const CAMERA_HOME_DIR: Vec3 = [1.22, 0.72, 1.22];
const CAMERA_HOME_DIST = SPHERE_R * Math.hypot(...CAMERA_HOME_DIR);
/** Share of the window that the notes may fill. */
const CAMERA_FIT_MARGIN = 0.92;
const LEAST_MAX_DISTANCE = 1800;
const LEAST_FAR = 4000;

export interface UniverseSize {
  /** 1 when all notes fit the usual view; never less. */
  scale: number;
  /** How far the outermost note is from the core. */
  outermost: number;
}

let size: UniverseSize = { scale: 1, outermost: SPHERE_R };
const listeners = new Set<(size: UniverseSize) => void>();

/** The scale at which every point is in view from the camera's home. `fov` in degrees. */
export function fitCameraToNodes(points: Iterable<Vec3>, fov: number, aspect: number): number {
  const ahead = normalize(scale(CAMERA_HOME_DIR, -1));
  const right = normalize(cross(ahead, [0, 1, 0]));
  const up = cross(right, ahead);
  const tall = Math.tan((fov * Math.PI) / 360) * CAMERA_FIT_MARGIN;
  const wide = tall * (aspect > 0 && Number.isFinite(aspect) ? aspect : 1);
  let distance = 0;
  for (const point of points) {
    const reach = Math.max(Math.abs(dot(point, up)) / tall, Math.abs(dot(point, right)) / wide);
    distance = Math.max(distance, reach - dot(point, ahead));
  }
  return Math.max(1, distance / CAMERA_HOME_DIST);
}

export function setUniverseScale(scale: number, outermost: number = SPHERE_R): void {
  const next = { scale: scale > 1 && Number.isFinite(scale) ? scale : 1, outermost };
  if (next.scale === size.scale && next.outermost === size.outermost) return;
  size = next;
  for (const listener of listeners) listener(size);
}

/** Calls at once and on every change; returns what ends it. */
export function onUniverseScale(listener: (size: UniverseSize) => void): () => void {
  listeners.add(listener);
  listener(size);
  return () => listeners.delete(listener);
}

/** How far the camera may go, and how far it must see from there. */
export function cameraLimits({ scale, outermost }: UniverseSize): {
  maxDistance: number;
  far: number;
} {
  const maxDistance = Math.max(LEAST_MAX_DISTANCE, CAMERA_HOME_DIST * scale * 1.3);
  return { maxDistance, far: Math.max(LEAST_FAR, maxDistance + outermost + 200) };
}

/** Moves `target` to where the camera is at home. */
export function cameraHomePosition(target: Vector3): Vector3 {
  return target.set(...CAMERA_HOME_DIR).multiplyScalar(SPHERE_R * size.scale);
}
