// Faint motes that drift toward the core and begin anew. Their way is worked out by the shader alone.

import { BufferAttribute, BufferGeometry, Points, Sphere } from 'three';
import { INK } from '../light/inks.ts';
import { scatter } from '../light/scatter.ts';
import type { SceneSetup } from '../setup.ts';

const MOTES = 140;

export function createDataFlow({ scene, shading }: SceneSetup) {
  const time = { value: 0 };
  // A mote whose own time is 0.5 starts at 410, moves at 26 a second and needs 14.5 seconds to
  // reach 32. It fades over the first and last 15 % of its way, which hides the jump back to the
  // start.
  const material = shading.material(
    `attribute vec4 mote; // direction, and its own time
    uniform float uTime; varying float vLight;
    void main() {
      float start = 220.0 + 380.0 * fract(mote.w * 7.0), speed = 18.0 + 16.0 * fract(mote.w * 13.0);
      float way = fract(uTime * speed / (start - 32.0) + mote.w);
      vec4 eye = viewMatrix * vec4(mote.xyz * mix(start, 32.0, way), 1.0);
      vLight = 0.5 * smoothstep(0.0, 0.15, way) * smoothstep(1.0, 0.85, way) * air(-eye.z) * (1.0 - 0.7 * uRecede) * uSky;
      gl_Position = projectionMatrix * eye;
      gl_PointSize = max(2.0, 3.2 * uFocal / -eye.z);
    }`,
    `varying float vLight;
    void main() {
      float light = max(0.0, 1.0 - 2.0 * length(gl_PointCoord - 0.5));
      gl_FragColor = lay(ink(${INK.grey}.0), light * vLight);
    }`,
    { uniforms: { uTime: time } },
  );
  const motes = Array.from({ length: MOTES }, (_, i) => {
    // An even choice of height spreads the directions evenly over a sphere; y is flattened only
    // after `level` is taken from it. `scatter` has to stay within 0 and 1, or the root is NaN.
    const y = 2 * scatter(i, 4) - 1;
    const level = Math.sqrt(1 - y * y);
    const angle = 2 * Math.PI * scatter(i, 5);
    return [Math.cos(angle) * level, y * 0.55, Math.sin(angle) * level, scatter(i, 6)];
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute('mote', new BufferAttribute(new Float32Array(motes.flat()), 4));
  // Without a `position` attribute three cannot tell how many points to draw, nor work out bounds,
  // so both are given by hand.
  geometry.setDrawRange(0, MOTES);
  geometry.boundingSphere = new Sphere();
  const points = new Points(geometry, material);
  Object.assign(points, { name: 'data-flow', renderOrder: -1, frustumCulled: false });
  scene.add(points);

  return {
    points,
    setVisible(visible: boolean): void {
      points.visible = visible;
    },
    update({ dt, isStill }: { dt: number; isStill: boolean }): void {
      // While all is still the clock stands, and the motes go on later from where they were.
      if (!isStill) time.value += dt;
    },
  };
}
