// What a region lies on: in the dark a faint light of its own hue, on paper a wash of watercolour
// with a darker edge. Planets and moons are balls of the same stuff.

import { BufferAttribute, BufferGeometry, Mesh, Sphere, Vector3 } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { RegionRecord } from '../labels/regions.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { directionAt, scale, tangentBasis } from '../layout/geometry.ts';
import type { Shading } from '../light/shading.ts';

/** Shares of its radius. The light of a veil reaches a little beyond its region. */
const RINGS = [0, 0.25, 0.5, 0.75, 0.985, 1.02, 1.3];
const SPOKES = 40;

export function createVeils({ shading }: { shading: Shading }) {
  // Positions go straight to `uClip`, so moving or scaling the mesh has no effect. For a ball all
  // vertices sit at its centre and `ball.xy` spreads them on the screen; a veil has zeros there
  // and fades where its surface is seen edge-on.
  const material = shading.material(
    `attribute vec2 wash; attribute vec3 ball; varying vec4 vInk; varying float vTurn;
    void main() {
      gl_Position = uClip * vec4(position, 1.0);
      gl_Position.xy += 2.0 * ball.xy * uFocal / uSize; // balls are round from everywhere
      vTurn = mix(dot(normalize(position), normalize(uEye - position)), 1.0, ball.z);
      float seen = facing(position, vec3(0.0)) * air(gl_Position.w) * uRound * uSky;
      float ring = wash.y;
      float light = (0.08 + 0.25 * uBack) * exp(-3.2 * ring * ring) * (1.0 - smoothstep(0.9, 1.3, ring));
      light += ball.z * 0.12 * smoothstep(0.5, 1.0, ring) * (1.0 - step(1.0, ring)); // balls of glass
      float water = (0.085 + 0.05 * smoothstep(0.6, 1.0, ring)) * (1.0 - step(1.0, ring));
      vInk = vec4(ink(wash.x), seen * (1.0 - 0.7 * uRecede) * mix(water, light, uGlow));
    }`,
    `varying vec4 vInk; varying float vTurn;
    void main() {
      float fold = smoothstep(0.0, 0.2, abs(vTurn)); // where the sphere turns away, no hard edge
      gl_FragColor = lay(vInk.rgb, vInk.a * fold);
    }`,
  );
  const mesh = new Mesh(new BufferGeometry(), material);
  mesh.name = 'region-veils';
  mesh.renderOrder = -6;
  mesh.frustumCulled = false;
  return {
    mesh,
    // Builds everything anew, so it is meant for a changed set of regions, not for each frame. The
    // old geometry is freed first; mesh and material stay.
    setRegions(regions: readonly RegionRecord[], inkOf: (key: string) => number): void {
      mesh.geometry.dispose();
      mesh.geometry = veilGeometry(regions, inkOf);
    },
  };
}

function veilGeometry(
  regions: readonly RegionRecord[],
  inkOf: (key: string) => number,
): BufferGeometry {
  const positions: number[] = [];
  const balls: number[] = [];
  const washes: number[] = [];
  const index: number[] = [];
  // Adds one disc of 7 rings with 41 vertices each. Radius 0 means a veil, whose points differ; a
  // greater one means a ball, whose `point` gives the same centre every time.
  const disc = (ink: number, radius: number, point: (ring: number, angle: number) => Vec3) => {
    // Has to be read before anything is pushed, as the indices of this disc count from here.
    const first = positions.length / 3;
    // The shader works out light per vertex, so the wash ends between the close rings 0.985 and
    // 1.02, which keeps its edge sharp.
    for (const [ring, share] of RINGS.entries()) {
      // The last spoke repeats the first, so that the circle closes without a special case in the
      // index.
      for (let spoke = 0; spoke <= SPOKES; spoke++) {
        const angle = (2 * Math.PI * spoke) / SPOKES;
        positions.push(...point(share, angle));
        const out = radius * share;
        balls.push(out * Math.cos(angle), out * Math.sin(angle), radius > 0 ? 1 : 0);
        washes.push(ink, share);
        if (ring === 0 || spoke === 0) continue;
        // `b` lies one ring further in than `a`. In the first disc, ring 1 and spoke 1 give 42 and
        // 1, hence the triangles 42, 1, 41 and 1, 0, 41.
        const [a, b] = [
          first + ring * (SPOKES + 1) + spoke,
          first + (ring - 1) * (SPOKES + 1) + spoke,
        ];
        index.push(a, b, a - 1, b, b - 1, a - 1);
      }
    }
  };
  for (const { key, dir, capAngle, planet } of regions) {
    const ink = inkOf(key);
    // A region with a planet gets balls instead of a veil: one for the planet and one for each
    // moon, all in the region's ink.
    if (planet) {
      disc(ink, planet.radius, () => planet.center);
      for (const { moon } of planet.calottes) if (moon) disc(ink, moon.radius, () => moon.center);
      continue;
    }
    const basis = tangentBasis(dir);
    // Shares are of the cap's angle: with a cap of 0.4 the outermost ring lies at 0.52, beyond the
    // region.
    disc(ink, 0, (share, angle) =>
      scale(directionAt(dir, basis, share * capAngle, angle), SCENE_CONSTANTS.BODY_SHELL_R),
    );
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('ball', new BufferAttribute(new Float32Array(balls), 3))
    .setAttribute('wash', new BufferAttribute(new Float32Array(washes), 2))
    .setIndex(index);
  // Set by hand, so three need not derive bounds from positions that leave out the size of the
  // balls. Culling is off for this mesh anyway.
  geometry.boundingSphere = new Sphere(new Vector3(), 1);
  return geometry;
}
