// Notes that are picked together: each has a ring, so that one sees which they are.

import { Vector3 } from 'three';
import type { SceneLayer } from '../controller.ts';
import type { GraphScene } from '../graph-scene.ts';
import './picked-rings.css';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';

export function createPickedRings(
  { camera }: SceneSetup,
  { meshes }: GraphScene,
  { synthSelected }: GraphViewState,
  layer: HTMLElement,
): SceneLayer {
  const rings: HTMLElement[] = [];
  const spot = new Vector3();
  return {
    update(): void {
      // Both must be empty to stop here: after the last note is unpicked, its ring still has to be
      // removed below.
      if (synthSelected.size === 0 && rings.length === 0) return;
      camera.updateMatrixWorld();
      // Ids that have no mesh drop out, so ring i belongs to the i-th note found, not to a fixed
      // id.
      const notes = [...synthSelected].flatMap((id) => meshes.get(id) ?? []);
      // With five rings and three notes, the last two leave both the list and the page.
      for (const ring of rings.splice(notes.length)) ring.remove();
      for (const [i, { position, visible }] of notes.entries()) {
        const ring = (rings[i] ??= createRing(layer));
        spot.copy(position).project(camera);
        const [x, y] = [((spot.x + 1) / 2) * innerWidth, ((1 - spot.y) / 2) * innerHeight];
        // The depth test hides rings of notes behind the camera, which would otherwise be
        // projected to a misleading place.
        ring.hidden = !visible || spot.z > 1;
        ring.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`;
      }
    },
  };
}

function createRing(layer: HTMLElement): HTMLElement {
  const ring = document.createElement('div');
  ring.className = 'picked-ring';
  layer.append(ring);
  return ring;
}
