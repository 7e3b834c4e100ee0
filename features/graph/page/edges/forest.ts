// The trees of all regions as the camera sees them. Most of their links are branches, in fans around
// the hubs of islets: those behind the core or beside the window are left out, and from afar each
// branch is a single sliver.

import {
  type BufferAttribute,
  Frustum,
  Matrix4,
  type PerspectiveCamera,
  Sphere,
  Vector3,
} from 'three';
import type { Vec3 } from '../layout/geometry.ts';
import { INK } from '../light/inks.ts';
import type { Shading } from '../light/shading.ts';
import { createLinkBatch, createLinkMaterial, type Link } from './batch.ts';

/** Fine links that lie together. */
export interface Fan {
  /** The numbers of its links: the first, and the one after the last. */
  from: number;
  to: number;
  middle: Vec3;
  radius: number;
  /** The centre of the ball on which it lies. */
  body: Vec3;
}

export interface Trees {
  links: readonly Link[];
  /** In the order of their links. Links in no fan are always drawn. */
  fans: readonly Fan[];
}

const HIDDEN = 0;
const SLIVERS = 1;
const WHOLE = 2;

/** Fine links have paled that far away; see `uFine`. */
const FAR = 820;
/** How far on the far side a fan is hidden there: as a cosine. */
const BEHIND = -0.25;
/** A fan whose radius is a smaller share of its distance shows no curves. */
const SMALL = 0.06;

export function createForest(shading: Shading) {
  const material = createLinkMaterial(shading, INK.thread, { uFine: 1 });
  const { mesh, uniforms, draw, dispose } = createLinkBatch(material, 'threads', -2);
  let trees: Trees = { links: [], fans: [] };
  /** All corners, and where those of each link begin; the same for its vertices. */
  let corners = new Uint32Array(0);
  let cornersOf = new Uint32Array(1);
  let verticesOf = new Uint32Array(1);
  let levels = new Uint8Array(0);
  const view = new Matrix4();
  const window = new Frustum();
  const sphere = new Sphere();
  const [toFan, toEye] = [new Vector3(), new Vector3()];

  return {
    mesh,
    uniforms,
    dispose,
    draw(next: Trees): void {
      trees = next;
      const { links, fans } = trees;
      draw(links);
      cornersOf = new Uint32Array(links.length + 1);
      verticesOf = new Uint32Array(links.length + 1);
      for (const [i, { points }] of links.entries()) {
        cornersOf[i + 1] = cornersOf[i]! + (points - 1) * 6;
        verticesOf[i + 1] = verticesOf[i]! + points * 2;
      }
      corners = (mesh.geometry.index!.array as Uint32Array).slice(0, cornersOf.at(-1));
      levels = new Uint8Array(fans.length).fill(WHOLE);
    },
    /** Call it before each frame: chooses what of them is drawn. */
    look(camera: PerspectiveCamera): void {
      mesh.visible = trees.links.length > 0 && uniforms.uStrength!.value > 0.005;
      if (!mesh.visible) return;
      view.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
      window.setFromProjectionMatrix(view);
      let hasChanged = false;
      for (let i = 0; i < levels.length; i++) {
        const level = levelOf(trees.fans[i]!, camera.position);
        hasChanged ||= level !== levels[i];
        levels[i] = level;
      }
      if (hasChanged) writeCorners();
    },
  };

  function levelOf({ middle, radius, body }: Fan, eye: Vector3): number {
    sphere.center.fromArray(middle);
    sphere.radius = radius;
    if (!window.intersectsSphere(sphere)) return HIDDEN;
    const away = sphere.center.distanceTo(eye) - radius;
    if (away > FAR) {
      toFan.fromArray(body).sub(sphere.center);
      toEye.fromArray(body).sub(eye);
      const height = toFan.length();
      const facing = toFan.dot(toEye) / (height * toEye.length() || 1);
      if (facing + radius / height < BEHIND) return HIDDEN;
    }
    return radius < away * SMALL ? SLIVERS : WHOLE;
  }

  function writeCorners(): void {
    const index = mesh.geometry.index as BufferAttribute;
    const drawn = index.array;
    let count = 0;
    let next = 0;
    const copy = (from: number, to: number) => {
      const part = corners.subarray(cornersOf[from], cornersOf[to]);
      drawn.set(part, count);
      count += part.length;
    };
    for (const [i, { from, to }] of trees.fans.entries()) {
      copy(next, from);
      next = to;
      if (levels[i] === WHOLE) copy(from, to);
      if (levels[i] !== SLIVERS) continue;
      for (let link = from; link < to; link++) {
        const end = verticesOf[link + 1]!;
        drawn[count++] = verticesOf[link]!;
        drawn[count++] = end - 2;
        drawn[count++] = end - 1;
      }
    }
    copy(next, trees.links.length);
    index.clearUpdateRanges();
    index.addUpdateRange(0, count);
    index.needsUpdate = true;
    mesh.geometry.setDrawRange(0, count);
  }
}
