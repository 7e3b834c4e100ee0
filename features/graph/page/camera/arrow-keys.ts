// The arrow keys move the universe while nothing else wants them, as fast as the settings say.

import { Vector3 } from 'three';
import { hasUniverseKeyboard } from '../keyboard.ts';
import type { SceneSetup } from '../setup.ts';

const WAYS: Readonly<Record<string, readonly [right: number, up: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
};
/** The speed of the controls is one of steps: so many are made in a second. */
const STEPS_A_SECOND = 60;

export function createArrowKeys({ camera, controls }: Pick<SceneSetup, 'camera' | 'controls'>) {
  const held = new Set<string>();
  const way = new Vector3();
  const part = new Vector3();

  window.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
    if (!Object.hasOwn(WAYS, key) || event.defaultPrevented) return;
    if (ctrlKey || metaKey || altKey || shiftKey || !hasUniverseKeyboard()) return;
    held.add(key);
  });
  window.addEventListener('keyup', ({ key }) => held.delete(key));
  window.addEventListener('blur', () => held.clear());

  return {
    /** Moves the camera and what it looks at; call it once a frame. `dt` in seconds. */
    step(dt: number): void {
      if (held.size === 0 || !controls.enabled) return;
      const distance = camera.position.distanceTo(controls.target);
      const seen = 2 * distance * Math.tan((camera.fov * Math.PI) / 360);
      const pixel = seen / innerHeight / camera.zoom;
      way.set(0, 0, 0);
      for (const key of held) {
        const [right, up] = WAYS[key]!;
        way.addScaledVector(part.setFromMatrixColumn(camera.matrix, 0), right);
        way.addScaledVector(part.setFromMatrixColumn(camera.matrix, 1), up);
      }
      way.multiplyScalar(controls.keyPanSpeed * STEPS_A_SECOND * dt * pixel);
      camera.position.add(way);
      controls.target.add(way);
    },
  };
}
