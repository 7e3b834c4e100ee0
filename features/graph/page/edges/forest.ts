// The trees of all regions as the camera sees them. Most of their links are branches, in fans around
// the hubs of islets: those behind the core or beside the window are left out, and from afar each
// branch is a single sliver.

import { Frustum, Matrix4, type PerspectiveCamera, Sphere, Vector3 } from 'three';
import type { Vec3 } from '../layout/geometry.ts';
import { INK } from '../light/inks.ts';
import type { Shading } from '../light/shading.ts';
import { createLinkBatch, createLinkMaterial, writeRibbon, writeSliver } from './batch.ts';
import { LinkTable } from './links.ts';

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
  links: LinkTable;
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
  const batch = createLinkBatch(material, 'threads', -2);
  const { mesh, uniforms, dispose } = batch;
  let trees: Trees = { links: new LinkTable(), fans: [] };
  let levels = new Uint8Array(0);
  let isDrawn = false;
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
      batch.setTable(trees.links);
      levels = new Uint8Array(trees.fans.length);
      isDrawn = false;
    },
    /** Call it before each frame: chooses what of them is drawn. */
    look(camera: PerspectiveCamera): void {
      mesh.visible = trees.links.count > 0 && uniforms.uStrength!.value > 0.005;
      if (!mesh.visible) return;
      view.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
      window.setFromProjectionMatrix(view);
      let hasChanged = !isDrawn;
      for (let i = 0; i < levels.length; i++) {
        const level = levelOf(trees.fans[i]!, camera.position);
        hasChanged ||= level !== levels[i];
        levels[i] = level;
      }
      if (hasChanged) drawCorners();
      isDrawn = true;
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

  function drawCorners(): void {
    const { links, fans } = trees;
    let spared = 0;
    for (const [i, { from, to }] of fans.entries()) {
      if (levels[i] === WHOLE) continue;
      for (let link = from; link < to; link++) spared += (links.pointsOf(link) - 1) * 6;
      if (levels[i] === SLIVERS) spared -= (to - from) * 3;
    }
    batch.drawCorners(links.corners - spared, (index) => {
      let count = 0;
      let next = 0;
      for (const [i, { from, to }] of fans.entries()) {
        for (; next < from; next++) count = writeRibbon(index, count, next, links);
        const write = levels[i] === WHOLE ? writeRibbon : writeSliver;
        if (levels[i] !== HIDDEN) {
          for (; next < to; next++) count = write(index, count, next, links);
        }
        next = to;
      }
      for (; next < links.count; next++) count = writeRibbon(index, count, next, links);
    });
  }
}
