/*
 * Counts the triangles left in the draw range after `look` for one trunk and a fan of two
 * branches, from four camera positions; nothing is rendered.
 */
import { PerspectiveCamera, Texture } from 'three';
import { expect, test } from 'vitest';
import { createShading } from '../light/shading.ts';
import { STRAIGHT } from './curves.ts';
import { createForest } from './forest.ts';
import { type Link, LinkTable } from './links.ts';

const branch: Link = {
  ...STRAIGHT,
  from: 0,
  to: 1,
  points: 3,
  ink: 0,
  width: 1,
  alpha: [1, 1],
  tone: [1, 1],
};

// The trunk's 2 points make one segment, so 2 triangles; a branch's 3 points make 4, or 1 as a
// sliver.
test.each([
  ['near by, every bend of a branch', [0, 0, 600], 2 + 2 * 4],
  ['from afar, a sliver for each branch', [0, 0, 2500], 2 + 2],
  ['behind the core, its trunk alone', [0, 0, -1500], 2],
  ['beside the window, its trunk alone', [3000, 0, 430], 2],
] as const)('a fan of branches shows %s', (_case, eye, triangles) => {
  const forest = createForest(createShading(new Texture()));
  const trunk = { ...branch, points: 2 };
  // Covers links 1 and 2, as `to` is exclusive; the trunk, link 0, is in no fan.
  const fan = { from: 1, to: 3, middle: [0, 0, 430], radius: 40, body: [0, 0, 0] } as const;
  forest.draw({ links: LinkTable.of([trunk, branch, branch]), fans: [fan] });
  const camera = new PerspectiveCamera(50, 1.6, 1, 9000);
  camera.position.fromArray(eye);
  // Unturned, the camera looks along -z, which leaves the fan 3000 units to its left.
  if (eye[0] === 0) camera.lookAt(0, 0, 0);
  camera.updateMatrixWorld();
  forest.look(camera);
  expect(forest.mesh.geometry.drawRange.count / 3).toBe(triangles);
});
