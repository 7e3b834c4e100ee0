// The camera's flights. Whoever starts one writes down where it ends; the frame loop carries it out.

import { Spherical, Vector3 } from 'three';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';

const FLIGHT_SECONDS = 0.6;

export function startFlight(
  state: GraphViewState,
  from: Vector3,
  to: Vector3,
  target: Vector3,
): void {
  state.focusFrom.copy(from);
  state.focusToPos.copy(to);
  state.focusToTarget.copy(target);
  state.focusT = 0;
  state.focusing = true;
}

/** Turns about what the camera looks at, so that it never cuts through the core. */
export function createFlight(
  { camera, controls }: Pick<SceneSetup, 'camera' | 'controls'>,
  state: GraphViewState,
) {
  const from = new Spherical();
  const to = new Spherical();
  const fromTarget = new Vector3();
  const offset = new Vector3();

  return {
    /** `isCut`: there at once. */
    step(dt: number, isCut: boolean): void {
      if (state.focusT === 0) begin();
      state.focusT = isCut ? 1 : Math.min(1, state.focusT + dt / FLIGHT_SECONDS);
      const t = state.focusT;
      if (t === 1) {
        camera.position.copy(state.focusToPos);
        controls.target.copy(state.focusToTarget);
        state.focusing = false;
      } else {
        const share = t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2;
        controls.target.lerpVectors(fromTarget, state.focusToTarget, share);
        offset.setFromSphericalCoords(
          from.radius + (to.radius - from.radius) * share,
          from.phi + (to.phi - from.phi) * share,
          from.theta + (to.theta - from.theta) * share,
        );
        camera.position.copy(controls.target).add(offset);
      }
      camera.lookAt(controls.target);
    },
  };

  function begin(): void {
    fromTarget.copy(controls.target);
    from.setFromVector3(offset.subVectors(camera.position, controls.target));
    to.setFromVector3(offset.subVectors(state.focusToPos, state.focusToTarget));
    const turns = Math.round((to.theta - from.theta) / (2 * Math.PI));
    to.theta -= turns * 2 * Math.PI; // the shorter way round
  }
}
