/*
 * Checks that picking prefers a note at full strength to a faded one in front of it, yet finds the
 * faded one when it is alone.
 */
import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { NoteNode } from '../nodes/note-node.ts';
import { pickNote } from './picking.ts';

test('a click on the chosen note never means one that has stepped back in front of it', () => {
  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 1, 4000);
  camera.position.z = 600;
  const note = (z: number, targetOpacity: number) =>
    ({
      position: new Vector3(0, 0, z),
      visible: true,
      scale: 3,
      userData: { targetOpacity },
    }) as NoteNode;
  const [chosen, paler] = [note(0, 1), note(100, 0.1)];
  const middle = { clientX: innerWidth / 2, clientY: innerHeight / 2 };
  // Both centres are under the pointer, but opacity 0.1 is below 0.3 and adds 1.25 to the paler
  // note's rank.
  expect(pickNote([paler, chosen], camera, middle)).toBe(chosen);
  expect(pickNote([paler], camera, middle)).toBe(paler);
});
