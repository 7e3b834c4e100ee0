// Notes that are missing: dashed rings in gold, each above the notes that cite it.

import { CircleGeometry, Group, Mesh, type Object3D, Vector3 } from 'three';
import { INK } from '../light/inks.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import type { SceneSetup } from '../setup.ts';

export interface MissingNote {
  concept: string;
  count: number;
  citers: readonly NoteNode[];
}

const LIFT = 12;
/** Smaller than this on the screen, in pixels, it could be neither seen nor hit. */
const LEAST_RADIUS = 8;
/** The ring takes this much of the disc on which it is drawn. */
const RING = 0.7;

export function createGhosts({ scene, shading, camera }: SceneSetup) {
  const group = new Group();
  group.name = 'missing-notes';
  group.visible = false;
  scene.add(group);
  const disc = new CircleGeometry(1, 24);
  const pulse = { value: 1 };
  const material = shading.material(
    `varying vec2 vAt;
    void main() {
      vAt = 2.0 * uv - 1.0;
      gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
    }`,
    `uniform float uPulse; varying vec2 vAt;
    void main() {
      float r = length(vAt), pixel = fwidth(r);
      float dash = abs(fract(atan(vAt.y, vAt.x) * 1.2732) - 0.5);
      float ring = clamp(0.5 + (0.09 - abs(r - ${RING})) / pixel, 0.0, 1.0) * smoothstep(0.4, 0.3, dash);
      float glow = 0.3 * max(0.0, 1.0 - r);
      gl_FragColor = lay(ink(${INK.gold}.0), max(0.95 * ring, glow) * uPulse);
    }`,
    { uniforms: { uPulse: pulse } },
  );
  const ghosts: Mesh[] = [];
  const notes = new Map<Object3D, MissingNote>();
  const middle = new Vector3();

  return {
    group,
    ghosts,
    noteOf: (ghost: Object3D): MissingNote | undefined => notes.get(ghost),
    show(missing: readonly MissingNote[]): void {
      group.clear();
      ghosts.length = 0;
      notes.clear();
      for (const note of missing) {
        const ghost = new Mesh(disc, material);
        ghost.renderOrder = 6;
        group.add(ghost);
        ghosts.push(ghost);
        notes.set(ghost, note);
      }
    },
    /** They face the camera and stay with the notes that cite them. `t` is null while all is still. */
    update(t: number | null): void {
      if (!group.visible) return;
      if (t !== null) pulse.value = 0.8 + 0.2 * Math.sin(1.2 * t);
      const pixels = (innerHeight / 2) * camera.projectionMatrix.elements[5]!;
      for (const [ghost, { count, citers }] of notes) {
        middle.set(0, 0, 0);
        for (const { position } of citers) middle.add(position);
        ghost.position.copy(middle.divideScalar(citers.length)).y += LIFT;
        const least = (LEAST_RADIUS * ghost.position.distanceTo(camera.position)) / pixels;
        ghost.scale.setScalar(Math.max(2.5 + 0.18 * Math.min(count, 12), least) / RING);
        ghost.quaternion.copy(camera.quaternion);
      }
    },
  };
}
