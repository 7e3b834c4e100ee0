// The sky: three broad hazes over the ground colour, and faint stars. On paper, light falls from above.

import {
  BufferAttribute,
  BufferGeometry,
  type Camera,
  Group,
  Mesh,
  NoBlending,
  Points,
  type Scene,
  SphereGeometry,
  Vector3,
} from 'three';
import { onThemeChange, type Theme } from '#base/page/theme.ts';
import { INK, type Rgb, readColor } from './inks.ts';
import { scatter } from './scatter.ts';
import type { Shading } from './shading.ts';

const STARS = 900;
const RADIUS = 1000; // any that the camera sees: the sky moves with it and lies behind everything

/** Where a haze is strongest, its colour, its share over the ground. */
type Haze = readonly [x: number, y: number, z: number, color: string, share: number];

const HAZES: Record<Theme, readonly Haze[]> = {
  dark: [
    [-0.7, 0.5, -0.6, '--trysk-violet', 0.07],
    [0.8, -0.5, -0.4, '--trysk-blue', 0.08],
    [-0.3, -0.6, 0.8, '--trysk-raspberry', 0.05],
  ],
  light: [
    [-0.4, 0.8, 0.3, '--surf-3', 0.55],
    [0.8, -0.5, -0.4, '--trysk-blue', 0.07],
    [-0.3, -0.6, 0.8, '--trysk-magenta', 0.04],
  ],
};

export function createSceneBackdrop({ scene, shading }: { scene: Scene; shading: Shading }) {
  const group = new Group();
  group.name = 'background';
  const sky = createSky(shading);
  const stars = createStars(shading);
  for (const [order, object] of [sky, stars].entries()) {
    object.frustumCulled = false;
    object.renderOrder = order - 10;
    group.add(object);
  }
  scene.add(group);
  const unsubscribe = onThemeChange((theme) => tint(sky.geometry, theme));

  return {
    group,
    stars,
    /** The sky stays around the camera, however far it flies. */
    update(camera: Camera): void {
      group.position.copy(camera.position);
    },
    dispose(): void {
      unsubscribe();
      scene.remove(group);
      for (const { geometry, material } of [sky, stars]) {
        geometry.dispose();
        material.dispose();
      }
    },
  };
}

/** Its corners carry the haze, so that a pixel of it costs nothing. */
function createSky(shading: Shading) {
  const geometry = new SphereGeometry(RADIUS, 40, 28);
  geometry.setAttribute('tint', geometry.getAttribute('position').clone());
  const material = shading.material(
    `attribute vec3 tint; varying vec3 vInk;
    void main() {
      vInk = tint;
      gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
    }`,
    'varying vec3 vInk; void main() { gl_FragColor = vec4(vInk + grain(gl_FragCoord.xy), 1.0); }',
    { blending: NoBlending },
  );
  return new Mesh(geometry, material);
}

function tint(geometry: BufferGeometry, theme: Theme): void {
  const position = geometry.getAttribute('position');
  const colors = geometry.getAttribute('tint');
  const ground = readColor('--scene-bg');
  const hazes = HAZES[theme].map(([x, y, z, color, share]) => ({
    middle: new Vector3(x, y, z).normalize(),
    color: readColor(color),
    share,
  }));
  const corner = new Vector3();
  for (let i = 0; i < position.count; i++) {
    corner.fromBufferAttribute(position, i).normalize();
    let rgb: Rgb = ground;
    for (const { middle, color, share } of hazes) {
      const near = Math.max(0, Math.min(1, (corner.dot(middle) + 0.1) / 1.1));
      const part = share * near * near * (3 - 2 * near);
      const [r, g, b] = rgb;
      rgb = [r + (color[0] - r) * part, g + (color[1] - g) * part, b + (color[2] - b) * part];
    }
    colors.setXYZ(i, ...rgb);
  }
  colors.needsUpdate = true;
}

function createStars(shading: Shading) {
  const positions = new Float32Array(STARS * 3);
  const sizes = new Float32Array(STARS);
  for (let i = 0; i < STARS; i++) {
    const y = 2 * scatter(i, 1) - 1;
    const level = Math.sqrt(1 - y * y);
    const angle = 2 * Math.PI * scatter(i, 2);
    positions.set([Math.cos(angle) * level, y, Math.sin(angle) * level], i * 3);
    sizes[i] = 0.3 + 1.1 * scatter(i, 3) ** 6;
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('size', new BufferAttribute(sizes, 1));
  const material = shading.material(
    `attribute float size; varying float vLight;
    void main() {
      gl_Position = projectionMatrix * modelViewMatrix * vec4(position * ${RADIUS}.0, 1.0);
      gl_PointSize = max(2.0, 2.0 * size * uRatio);
      vLight = min(1.0, 0.2 + 0.5 * size) * mix(0.35, 0.6, uGlow) * (1.0 - 0.5 * uRecede);
    }`,
    `varying float vLight;
    void main() {
      float light = max(0.0, 1.0 - 2.0 * length(gl_PointCoord - 0.5));
      gl_FragColor = lay(ink(${INK.grey}.0), light * vLight);
    }`,
  );
  return new Points(geometry, material);
}
