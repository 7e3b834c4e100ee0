// Which note is under a point of the window: the one whose centre is nearest, measured by its size.
// One that has stepped back is found only where no other is.

import { Matrix4, type PerspectiveCamera } from 'three';
import type { NoteNode } from '../nodes/note-node.ts';

/** Small notes are as easy to hit as if they were this large, in pixels. */
const LEAST_RADIUS = 6;
/** A little beside the note is still the note. */
const REACH = 1.25;
/** Beside a chosen note the others are paler than this. */
const LEAST_OPACITY = 0.3;

const clip = new Matrix4();

export function pickNote(
  notes: readonly NoteNode[],
  camera: PerspectiveCamera,
  { clientX, clientY }: { clientX: number; clientY: number },
): NoteNode | null {
  camera.updateMatrixWorld();
  const e = clip.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).elements;
  const pixels = (innerHeight / 2) * camera.projectionMatrix.elements[5]!;
  let best: NoteNode | null = null;
  let least = 2 * REACH;
  for (const note of notes) {
    if (!note.visible) continue;
    const { x, y, z } = note.position;
    const depth = e[3]! * x + e[7]! * y + e[11]! * z + e[15]!;
    if (depth < 1) continue;
    const left = ((e[0]! * x + e[4]! * y + e[8]! * z + e[12]!) / depth + 1) * (innerWidth / 2);
    const top = (1 - (e[1]! * x + e[5]! * y + e[9]! * z + e[13]!) / depth) * (innerHeight / 2);
    const radius = (note.scale * pixels) / depth;
    const shown = Math.max(LEAST_RADIUS, radius / (1 + radius / 13));
    // Of two notes at one place, the one in front.
    const score = Math.hypot(left - clientX, top - clientY) / shown + depth * 1e-5;
    const rank = note.userData.targetOpacity < LEAST_OPACITY ? score + REACH : score;
    if (score >= REACH || rank >= least) continue;
    least = rank;
    best = note;
  }
  return best;
}
