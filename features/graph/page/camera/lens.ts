// Through another window, or with another angle of view, one sees more or less of the universe, and
// new notes may lie farther out: whoever looks at the whole of it still does.

import { Vector3 } from 'three';
import type { GraphScene } from '../graph-scene.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';
import { startFlight } from './flight.ts';
import { cameraHomePosition } from './universe-scale.ts';

export function createLens(
  { camera, controls }: Pick<SceneSetup, 'camera' | 'controls'>,
  graph: Pick<GraphScene, 'fitUniverse'>,
  state: GraphViewState,
) {
  let { fov, aspect } = camera;
  const home = new Vector3();
  const origin = new Vector3();
  /** How far home was in the last frame; while none are drawn, the universe may be laid out anew. */
  let before = cameraHomePosition(home).length();

  return {
    /** Call it before each frame. */
    step(): void {
      const known = before;
      before = cameraHomePosition(home).length();
      if (camera.fov === fov && camera.aspect === aspect) {
        const isLookingOn = controls.enabled && !state.focusing && controls.target.lengthSq() < 1;
        if (before === known || !isLookingOn || !isAt(camera.position, known)) return;
        startFlight(state, camera.position, home.copy(camera.position).setLength(before), origin);
        return;
      }
      ({ fov, aspect } = camera);
      graph.fitUniverse();
      before = cameraHomePosition(home).length();
      if (!controls.enabled || controls.target.lengthSq() > 1) return;
      // Where the camera is, and where it flies to.
      for (const place of [camera.position, state.focusToPos]) {
        if (isAt(place, known)) place.setLength(before);
      }
    },
  };
}

function isAt(place: Vector3, distance: number): boolean {
  return Math.abs(place.length() / distance - 1) < 0.01;
}
