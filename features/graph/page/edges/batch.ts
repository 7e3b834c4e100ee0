// Draws many links at once as soft ribbons. A link knows its ends by their numbers in the table of
// notes, so it follows them wherever they go, and vanishes with them, without any work here.

import { BufferAttribute, BufferGeometry, Mesh, type ShaderMaterial, Sphere } from 'three';
import { CROWD_FRAGMENT, RIBBON_VERTEX } from '../light/ribbons.ts';
import type { Shading } from '../light/shading.ts';
import { LINK_ROWS, type Link, LinkTable } from './links.ts';

export type LinkBatch = ReturnType<typeof createLinkBatch>;

const VERTEX = (thread: number) => `
  uniform float uStrength, uRegion, uRegionLight, uFine, uHold, uSparse;
  uniform int uSpan;
  ${LINK_ROWS}
  ${RIBBON_VERTEX}
  void main() {
    // Vertices are numbers: which link, which point along it, which side.
    int vertex = gl_VertexID % uSpan;
    Link link = linkAt(gl_VertexID / uSpan);
    vec4 bendFrom = link.bendFrom, bendTo = link.bendTo;
    vec4 a = row(uPlaces, link.ends.x), b = row(uPlaces, link.ends.y);
    float t = float(vertex / 2) / (link.points - 1.0), u = 1.0 - t, width = link.ends.z;
    vec2 tone = mix(link.look.xz, link.look.yw, t); // share of its ink, alpha
    vec3 c = a.xyz + bendFrom.xyz, d = b.xyz + bendTo.xyz;
    vec3 at = u * u * u * a.xyz + 3.0 * u * u * t * c + 3.0 * u * t * t * d + t * t * t * b.xyz;
    vec3 way = u * u * (c - a.xyz) + 2.0 * u * t * (d - c) + t * t * (b.xyz - d);
    way += (b.xyz - a.xyz) * 0.001; // a straight line has no handles
    vec4 clip = uClip * vec4(at, 1.0), ahead = clip + uClip * vec4(way / max(length(way), 0.001), 0.0);
    float lit = uRegionLight * step(abs(bendFrom.w - uRegion), 0.5);
    float near = mix(1.0, mix(0.42, 1.0, smoothstep(820.0, 300.0, clip.w)), uFine * step(width, 1.05));
    float seen = facing(at, row(uBodies, bendTo.w).xyz) * air(clip.w) * mix(uSky, 1.0, uHold);
    float alpha = tone.y * near * seen * min(width * uRatio, 1.0) * uStrength * (1.0 + lit);
    alpha *= 1.0 - 0.72 * uRecede * (1.0 - uHold);
    float middle = mix(90.0, 280.0, uRound); // where they all cross
    alpha *= mix(1.0, smoothstep(0.0, middle, length(at)), uSparse);
    vInk = vec4(mix(ink(${thread}.0), ink(link.ink), tone.x), min(alpha, 1.0));
    gl_Position = beside(clip, ahead, width, float(vertex % 2 * 2 - 1));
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
  const ofBatch = { uLinks: null, uSpan: 2 };
  const uniforms = Object.entries({ ...manner, ...ofBatch }).map(([name, value]) => [
    name,
    { value },
  ]);
  return shading.material(VERTEX(thread), CROWD_FRAGMENT, {
    uniforms: Object.fromEntries(uniforms),
  });
}

/** Several may share a material. `draw` replaces all links. */
export function createLinkBatch(material: ShaderMaterial, name: string, renderOrder: number) {
  const mesh = new Mesh(new BufferGeometry(), material);
  Object.assign(mesh, { name, renderOrder, frustumCulled: false, matrixAutoUpdate: false });
  Object.assign(mesh.userData, { links: 0, uploads: 0 });
  mesh.geometry.boundingSphere = new Sphere();
  let table = new LinkTable();
  let texture = table.texture();
  mesh.onBeforeRender = () => {
    material.uniforms.uLinks!.value = texture;
    material.uniforms.uSpan!.value = spanOf(table);
    material.uniformsNeedUpdate = true;
  };

  return {
    mesh,
    uniforms: material.uniforms,
    draw(links: readonly Link[]): void {
      setTable(LinkTable.of(links));
      drawCorners(table.corners, (index) => {
        let count = 0;
        for (let link = 0; link < table.count; link++) {
          count = writeRibbon(index, count, link, table);
        }
      });
    },
    /** Of these links nothing is drawn before `drawCorners`. */
    setTable,
    drawCorners,
    dispose(): void {
      texture.dispose();
      mesh.geometry.dispose();
      material.dispose();
    },
  };

  function setTable(next: LinkTable): void {
    texture.dispose();
    table = next;
    texture = table.texture();
    mesh.userData.links = table.count;
    mesh.userData.uploads++;
  }

  /** Draws the triangles whose corners `write` leaves in the index. */
  function drawCorners(count: number, write: (index: Uint32Array) => void): void {
    const { geometry } = mesh;
    if (!geometry.index || geometry.index.count < count) {
      geometry.dispose();
      // With room for a fifth more than now: a few new notes need no new buffer.
      geometry.setIndex(new BufferAttribute(new Uint32Array(Math.ceil(count * 1.2)), 1));
    }
    const index = geometry.index!;
    write(index.array as Uint32Array);
    index.clearUpdateRanges();
    index.addUpdateRange(0, count);
    index.needsUpdate = true;
    geometry.setDrawRange(0, count);
  }
}

/** Two triangles between each point and the one before it. Answers where the next corner goes. */
export function writeRibbon(
  index: Uint32Array,
  count: number,
  link: number,
  table: LinkTable,
): number {
  const first = link * spanOf(table);
  const end = first + (table.pointsOf(link) - 1) * 2;
  for (let vertex = first; vertex < end; vertex += 2) {
    index[count++] = vertex;
    index[count++] = vertex + 1;
    index[count++] = vertex + 2;
    index[count++] = vertex + 2;
    index[count++] = vertex + 1;
    index[count++] = vertex + 3;
  }
  return count;
}

/** One triangle from its first point to its last. */
export function writeSliver(
  index: Uint32Array,
  count: number,
  link: number,
  table: LinkTable,
): number {
  const first = link * spanOf(table);
  const last = first + (table.pointsOf(link) - 1) * 2;
  index[count++] = first;
  index[count++] = last;
  index[count++] = last + 1;
  return count;
}

/** Vertices that each link may have. */
function spanOf({ mostPoints }: LinkTable): number {
  return mostPoints * 2;
}
