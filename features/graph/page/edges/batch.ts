// Draws many links at once as soft ribbons. A link knows its ends by their numbers in the table of
// notes, so it follows them wherever they go, and vanishes with them, without any work here.

import { BufferAttribute, BufferGeometry, Mesh, type ShaderMaterial, Sphere } from 'three';
import { RIBBON_FRAGMENT, RIBBON_VERTEX } from '../light/ribbons.ts';
import type { Shading } from '../light/shading.ts';
import type { Curve } from './curves.ts';

export interface Link extends Curve {
  /** Rows of the table of notes. */
  from: number;
  to: number;
  /** Along the curve; 2 for a straight line. */
  points: number;
  ink: number;
  /** In pixels. */
  width: number;
  /** At both ends. */
  alpha: readonly [from: number, to: number];
  /** Share of the link's own ink at both ends; the rest is the ink of all threads. */
  tone: readonly [from: number, to: number];
  /** Lights up with others of the same number. */
  region?: number;
  /** Whose far side hides it. Defaults to the core. */
  body?: number;
}

export type LinkBatch = ReturnType<typeof createLinkBatch>;

const VERTEX = (thread: number) => `
  attribute vec4 ends; // rows of both ends, way along the curve, width with its side
  attribute vec4 bendFrom, bendTo; // handles; region and body
  attribute vec3 tone; // ink, its share, alpha
  uniform float uStrength, uRegion, uRegionLight, uFine, uHold, uSparse;
  ${RIBBON_VERTEX}
  void main() {
    vec4 a = row(uPlaces, ends.x), b = row(uPlaces, ends.y);
    float t = ends.z, u = 1.0 - t, width = abs(ends.w);
    vec3 c = a.xyz + bendFrom.xyz, d = b.xyz + bendTo.xyz;
    vec3 at = u * u * u * a.xyz + 3.0 * u * u * t * c + 3.0 * u * t * t * d + t * t * t * b.xyz;
    vec3 way = u * u * (c - a.xyz) + 2.0 * u * t * (d - c) + t * t * (b.xyz - d);
    way += (b.xyz - a.xyz) * 0.001; // a straight line has no handles
    vec4 clip = uClip * vec4(at, 1.0), ahead = clip + uClip * vec4(way / max(length(way), 0.001), 0.0);
    float lit = uRegionLight * step(abs(bendFrom.w - uRegion), 0.5);
    float near = mix(1.0, mix(0.42, 1.0, smoothstep(820.0, 300.0, clip.w)), uFine * step(width, 1.05));
    float seen = facing(at, row(uBodies, bendTo.w).xyz) * air(clip.w) * mix(uSky, 1.0, uHold);
    float alpha = tone.z * near * seen * min(width * uRatio, 1.0) * uStrength * (1.0 + lit);
    alpha *= 1.0 - 0.72 * uRecede * (1.0 - uHold);
    float middle = mix(90.0, 280.0, uRound); // where they all cross
    alpha *= mix(1.0, smoothstep(0.0, middle, length(at)), uSparse);
    vInk = vec4(mix(ink(${thread}.0), ink(tone.x), tone.y), min(alpha, 1.0));
    gl_Position = beside(clip, ahead, width, sign(ends.w));
    // Among thousands of links only those are drawn that one can see as lines.
    float seenLength = distance(a.xyz, b.xyz) * uFocal / clip.w;
    bool lost = uSparse > 0.5 && (alpha < 0.018 || seenLength < 22.0 * uRatio);
    if (lost || min(a.w, b.w) <= 0.0 || alpha < 0.004) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
  }`;

export interface LinkManner {
  /** Defaults to 1. */
  uStrength?: number;
  /** 1 where fine links come out only near by. */
  uFine?: number;
  /** 1 for links that stay when all else steps back. */
  uHold?: number;
  /** 1 where there are too many links to draw them all from afar. */
  uSparse?: number;
}

export function createLinkMaterial(
  shading: Shading,
  thread: number,
  { uStrength = 1, uFine = 0, uHold = 0, uSparse = 0 }: LinkManner = {},
): ShaderMaterial {
  const manner = { uStrength, uFine, uHold, uSparse, uRegion: -1, uRegionLight: 0 };
  const uniforms = Object.entries(manner).map(([name, value]) => [name, { value }]);
  return shading.material(VERTEX(thread), RIBBON_FRAGMENT, {
    uniforms: Object.fromEntries(uniforms),
  });
}

/** `draw` replaces all links. */
export function createLinkBatch(material: ShaderMaterial, name: string, renderOrder: number) {
  const mesh = new Mesh(createGeometry(0, 0), material);
  Object.assign(mesh, { name, renderOrder, frustumCulled: false, matrixAutoUpdate: false });
  Object.assign(mesh.userData, { links: 0, uploads: 0 });

  return {
    mesh,
    uniforms: material.uniforms,
    draw(links: readonly Link[]): void {
      let points = 0;
      for (const link of links) points += link.points;
      const corners = (points - links.length) * 6;
      const { geometry } = mesh;
      if (geometry.getAttribute('ends').count < points * 2 || geometry.index!.count < corners) {
        geometry.dispose();
        mesh.geometry = createGeometry(points, corners);
      }
      writeLinks(mesh.geometry, links);
      mesh.geometry.setDrawRange(0, corners);
      mesh.userData.links = links.length;
      mesh.userData.uploads++;
    },
    dispose(): void {
      mesh.geometry.dispose();
      material.dispose();
    },
  };
}

/** With room for a fifth more than now: a few new notes need no new buffers. */
function createGeometry(points: number, corners: number): BufferGeometry {
  const vertices = Math.ceil(points * 2.4);
  const column = (size: number) => new BufferAttribute(new Float32Array(vertices * size), size);
  const geometry = new BufferGeometry()
    .setAttribute('ends', column(4))
    .setAttribute('bendFrom', column(4))
    .setAttribute('bendTo', column(4))
    .setAttribute('tone', column(3))
    .setIndex(new BufferAttribute(new Uint32Array(Math.ceil(corners * 1.2)), 1));
  geometry.boundingSphere = new Sphere();
  return geometry;
}

/** Corners of the two triangles between a point and the one before it. */
const CORNERS = [-2, -1, 0, 0, -1, 1] as const;

function writeLinks(geometry: BufferGeometry, links: readonly Link[]): void {
  const columns = ['ends', 'bendFrom', 'bendTo', 'tone'].map(
    (name) => geometry.getAttribute(name) as BufferAttribute,
  );
  const [ends, bendFrom, bendTo, tone] = columns.map(({ array }) => array) as [
    Float32Array,
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  const index = geometry.index!.array;
  let vertex = 0;
  let corner = 0;
  for (const link of links) {
    const [bx, by, bz] = link.bendFrom;
    const [tx, ty, tz] = link.bendTo;
    const { region = -9, body = 0 } = link;
    const [alphaFrom, alphaTo] = link.alpha;
    const [toneFrom, toneTo] = link.tone;
    for (let i = 0; i < link.points; i++) {
      const t = i / (link.points - 1);
      for (let side = -1; side <= 1; side += 2) {
        const v = vertex * 4;
        ends[v] = link.from;
        ends[v + 1] = link.to;
        ends[v + 2] = t;
        ends[v + 3] = side * link.width;
        bendFrom[v] = bx;
        bendFrom[v + 1] = by;
        bendFrom[v + 2] = bz;
        bendFrom[v + 3] = region;
        bendTo[v] = tx;
        bendTo[v + 1] = ty;
        bendTo[v + 2] = tz;
        bendTo[v + 3] = body;
        tone[vertex * 3] = link.ink;
        tone[vertex * 3 + 1] = toneFrom + (toneTo - toneFrom) * t;
        tone[vertex * 3 + 2] = alphaFrom + (alphaTo - alphaFrom) * t;
        vertex++;
      }
      if (i > 0) for (const offset of CORNERS) index[corner++] = vertex - 2 + offset;
    }
  }
  for (const column of [...columns, geometry.index!]) column.needsUpdate = true;
}
