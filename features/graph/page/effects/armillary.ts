// The instrument around the core: great circles, the ticks of the equator, the rims of regions,
// planets and moons. It gives scale and stays faint.

import { Group } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { RegionRecord } from '../labels/regions.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { addScaled, scale, tangentBasis } from '../layout/geometry.ts';
import type { Planet } from '../layout/planet-body.ts';
import { INK } from '../light/inks.ts';
import {
  circlePoints,
  createRibbonMaterial,
  createRibbons,
  type Stroke,
} from '../light/ribbons.ts';
import type { Shading } from '../light/shading.ts';

const { ANCHOR_SHELL_R, BODY_SHELL_R, SPHERE_R } = SCENE_CONSTANTS;
const ORDER = -4;
const TICKS = 72;
/** Segments of a great circle. */
const SMOOTH = 144;
/** Between the notes of a region and its rim, in radians. */
const RIM_GAP = 0.035;
const UP: Vec3 = [0, 1, 0];

export interface BeltRing {
  radius: number;
  normal: Vec3;
}

/** The circles that are always there in the planetary layout. */
export function createPlanetaryDecorations({ shading }: { shading: Shading }) {
  const group = new Group();
  group.name = 'planetary-decorations';
  const circles: [axis: Vec3, radius: number, alpha: number][] = [
    [UP, SPHERE_R, 0.4],
    [[1, 0, 0], SPHERE_R, 0.2],
    [UP, BODY_SHELL_R, 0.26],
    [UP, ANCHOR_SHELL_R, 0.3],
    [[1, 0, 0], ANCHOR_SHELL_R, 0.14],
  ];
  const strokes = circles.map(([axis, radius, alpha]) =>
    ring([0, 0, 0], axis, radius, alpha, SMOOTH),
  );
  const { mesh } = createRibbons(createRibbonMaterial(shading), strokes);
  mesh.renderOrder = ORDER;
  group.add(mesh);
  return { group };
}

export function createArmillaryLines({ shading }: { shading: Shading }) {
  const ticks = equatorTicks();
  const { mesh, draw } = createRibbons(createRibbonMaterial(shading), ticks);
  mesh.name = 'armillary-lines';
  mesh.renderOrder = ORDER;
  const stats = { rings: 0, ticks: TICKS };
  return {
    mesh,
    stats,
    /** `bodies` numbers the centres of planets and moons for the shaders. */
    setRegions(
      regions: readonly RegionRecord[],
      belt: BeltRing | null,
      bodyNumber: (center: Vec3) => number,
    ): void {
      const rings = regions.flatMap((region) =>
        region.planet ? planetRings(region, bodyNumber) : [rim(region)],
      );
      if (belt) rings.push(ring([0, 0, 0], belt.normal, belt.radius, 0.2, SMOOTH));
      stats.rings = rings.length;
      draw([...ticks, ...rings]);
    },
  };
}

function equatorTicks(): Stroke[] {
  return Array.from({ length: TICKS }, (_, i) => {
    const angle = (2 * Math.PI * i) / TICKS;
    const [x, z] = [Math.cos(angle) * BODY_SHELL_R, Math.sin(angle) * BODY_SHELL_R];
    const isTall = i % 6 === 0;
    const half = isTall ? 11 : 4;
    return {
      points: [x, -half, z, x, half, z],
      ink: INK.steel,
      width: isTall ? 1.2 : 0.9,
      alpha: isTall ? 0.85 : 0.5,
    };
  });
}

function rim({ dir, capAngle }: RegionRecord): Stroke {
  const angle = capAngle + RIM_GAP;
  const centre = scale(dir, BODY_SHELL_R * Math.cos(angle));
  const segments = Math.round(Math.max(36, Math.min(110, angle * 200)));
  return ring(centre, dir, BODY_SHELL_R * Math.sin(angle), 0.5, segments);
}

/** Its path around the core, and the edge of each islet and moon. */
function planetRings({ planet }: RegionRecord, bodyNumber: (center: Vec3) => number): Stroke[] {
  if (!planet) return [];
  const { center, radius, orbit, calottes } = planet;
  const cap = (middle: Vec3, size: number, axis: Vec3, angle: number, alpha: number): Stroke => ({
    ...ring(
      addScaled(middle, axis, size * Math.cos(angle)),
      axis,
      size * Math.sin(angle),
      alpha,
      72,
    ),
    body: bodyNumber(middle),
  });
  const path = orbitTrails(center, orbit);
  const islets = calottes.flatMap(({ dir, cap: angle, moon }) =>
    moon
      ? [cap(moon.center, moon.radius, dir, moon.cap, 0.4)]
      : [cap(center, radius, dir, angle, 0.45)],
  );
  return [...path, ...islets];
}

/** A circle that fades on its way round: seen from its edge, a whole one would cut through the sky. */
function orbitTrails([x, , z]: Vec3, { y, radius }: Planet['orbit']): Stroke[] {
  const start = Math.atan2(z, x);
  return [Math.PI, -Math.PI].map((turn) => ({
    points: circlePoints([0, y, 0], [1, 0, 0], [0, 0, 1], radius, 72, [start, start + turn]),
    ink: INK.steel,
    width: 0.95,
    alpha: 0.42,
    alphaEnd: 0.04,
  }));
}

function ring(centre: Vec3, axis: Vec3, radius: number, alpha: number, segments: number): Stroke {
  const points = circlePoints(centre, ...tangentBasis(axis), radius, segments);
  return { points, ink: INK.steel, width: 0.95, alpha };
}
