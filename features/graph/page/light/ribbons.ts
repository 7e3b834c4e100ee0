// Lines of even width on the screen, soft at their edges, so that they need no multisampling.

import { BufferAttribute, BufferGeometry, Mesh, type ShaderMaterial } from 'three';
import type { Shading } from './shading.ts';

export interface Stroke {
  /** x, y and z of each point. */
  points: ArrayLike<number>;
  ink: number;
  /** In pixels. */
  width: number;
  alpha: number;
  /** At the last point. Defaults to `alpha`. */
  alphaEnd?: number;
  /** The body whose far side hides it, by number. Defaults to the core. */
  body?: number;
}

/** Turns two clip positions along a line into one beside it; `reach` is half the width, with a side. */
export const RIBBON_VERTEX = `
  varying vec4 vInk; varying vec2 vAcross;
  vec4 beside(vec4 a, vec4 b, float width, float side) {
    vec2 way = normalize((b.xy * a.w - a.xy * b.w) * uSize + 1e-6);
    float reach = 0.5 * max(width * uRatio, 1.0) + 0.5;
    vAcross = vec2(side * reach, reach);
    return a + vec4(vec2(-way.y, way.x) * side * reach * 2.0 * a.w / uSize, 0.0, 0.0);
  }`;

const RIBBON_FRAGMENT = `
  varying vec4 vInk; varying vec2 vAcross;
  void main() { gl_FragColor = lay(vInk.rgb, vInk.a * clamp(vAcross.y - abs(vAcross.x), 0.0, 1.0)); }`;

/** For lines by the thousand: each covers as much as it adds, and a crowd comes to its colour, not to white. */
export const CROWD_FRAGMENT = `
  varying vec4 vInk; varying vec2 vAcross;
  void main() {
    float alpha = vInk.a * clamp(vAcross.y - abs(vAcross.x), 0.0, 1.0);
    gl_FragColor = vec4(vInk.rgb * alpha, alpha);
  }`;

const VERTEX = `
  attribute vec3 ahead;
  attribute vec4 stroke; // ink, alpha, width with its side, body
  uniform float uScene;
  ${RIBBON_VERTEX}
  void main() {
    vec4 world = modelMatrix * vec4(position, 1.0);
    vec4 a = uClip * world, b = uClip * (modelMatrix * vec4(position + ahead, 1.0));
    float width = abs(stroke.z), thin = min(width * uRatio, 1.0);
    float seen = facing(world.xyz, row(uBodies, stroke.w).xyz) * air(a.w);
    seen *= uScene > 1.5 ? 1.0 : mix(uRound, 1.0 - uSky, uScene);
    vInk = vec4(ink(stroke.x), stroke.y * thin * seen * (1.0 - 0.72 * uRecede));
    gl_Position = beside(a, b, width, sign(stroke.z));
  }`;

const SCENES = { universe: 0, terrain: 1, both: 2 };

/** `scene`: where the lines are shown. */
export function createRibbonMaterial(
  shading: Shading,
  scene: keyof typeof SCENES = 'universe',
): ShaderMaterial {
  return shading.material(VERTEX, RIBBON_FRAGMENT, {
    uniforms: { uScene: { value: SCENES[scene] } },
  });
}

/** Lines that lie still. `draw` replaces them all. */
export function createRibbons(material: ShaderMaterial, strokes: readonly Stroke[] = []) {
  const mesh = new Mesh(new BufferGeometry(), material);
  mesh.frustumCulled = false;
  draw(strokes);
  return { mesh, draw };

  function draw(next: readonly Stroke[]): void {
    mesh.geometry.dispose();
    mesh.geometry = ribbonGeometry(next);
    mesh.visible = next.length > 0;
  }
}

/** Corners of the two triangles between a point and the one before it. */
const CORNERS = [-2, -1, 0, 0, -1, 1];

function ribbonGeometry(strokes: readonly Stroke[]): BufferGeometry {
  const lengths = strokes.map(({ points }) => points.length / 3);
  const total = lengths.reduce((sum, length) => sum + length, 0);
  const position = new Float32Array(total * 6);
  const ahead = new Float32Array(total * 6);
  const stroke = new Float32Array(total * 8);
  const index = new Uint32Array((total - strokes.length) * 6);
  let vertex = 0;
  let corner = 0;
  strokes.forEach(({ points, ink, width, alpha, alphaEnd = alpha, body = 0 }, s) => {
    const last = lengths[s]! - 1;
    for (let i = 0; i <= last; i++) {
      const from = 3 * Math.min(i, last - 1);
      const way = [0, 1, 2].map((axis) => points[from + 3 + axis]! - points[from + axis]!);
      const length = Math.hypot(...way) || 1;
      for (const side of [-1, 1]) {
        for (let axis = 0; axis < 3; axis++) {
          position[vertex * 3 + axis] = points[i * 3 + axis]!;
          ahead[vertex * 3 + axis] = way[axis]! / length;
        }
        const strength = alpha + ((alphaEnd - alpha) * i) / last;
        stroke.set([ink, strength, side * width, body], vertex * 4);
        vertex++;
      }
      if (i > 0) for (const offset of CORNERS) index[corner++] = vertex - 2 + offset;
    }
  });
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('ahead', new BufferAttribute(ahead, 3))
    .setAttribute('stroke', new BufferAttribute(stroke, 4))
    .setIndex(new BufferAttribute(index, 1));
}

/** Points of a circle, or of a part of it, around `centre` in the plane of `e` and `f`. */
export function circlePoints(
  centre: readonly number[],
  e: readonly number[],
  f: readonly number[],
  radius: number,
  segments: number,
  [from, to]: readonly [number, number] = [0, 2 * Math.PI],
): Float32Array {
  const points = new Float32Array((segments + 1) * 3);
  for (let i = 0; i <= segments; i++) {
    const angle = from + ((to - from) * i) / segments;
    for (let axis = 0; axis < 3; axis++) {
      const across = Math.cos(angle) * e[axis]! + Math.sin(angle) * f[axis]!;
      points[i * 3 + axis] = centre[axis]! + radius * across;
    }
  }
  return points;
}
