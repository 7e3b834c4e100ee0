// The free layout: linked notes pull together, all push each other away, layers lie above each other.

import type { SimulationNodeDatum } from 'd3-force-3d';
import { forceCenter, forceLink, forceSimulation, forceZ } from 'd3-force-3d';
import { SCENE_CONSTANTS } from '../constants.ts';
import { createRepulsion } from './repulsion.ts';

const { LAYER_SHELVES } = SCENE_CONSTANTS;
export const FORCE_LAYOUT_TICKS = 360;
/** A layout that was settled before only has to make room for what changed. */
const WARM_TICKS = 80;
const WARM_ALPHA = 0.25;
/** Notes that move less than this in a tick, on average, have found their places. */
const STILL = 0.1;
/** How far from the vertical axis a note may end. */
const FORCE_LAYOUT_MAX_RADIUS = 540;

/** Notes by their place in the columns. */
export interface ForceGraph {
  layers: Uint8Array;
  /** Two places for each link. */
  links: Uint32Array;
  /** Three numbers a note from an earlier run; not a number for new notes. Absent at first. */
  known?: Float32Array;
  ticks?: number;
}

export interface ForceLayoutRun {
  /** Works for about `ms`, one tick at least, and answers whether all is done. */
  advance(ms: number): boolean;
  finish(): void;
  readonly done: boolean;
  /** Ticks still to make. */
  readonly remaining: number;
  /** Three numbers a note, as they are now. */
  positions(): Float32Array;
}

interface Body extends SimulationNodeDatum {
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  shelf: number;
}

export function createForceLayout(graph: ForceGraph): ForceLayoutRun {
  const { layers, links, known } = graph;
  const ticks = graph.ticks ?? (known ? WARM_TICKS : FORCE_LAYOUT_TICKS);
  const bodies = Array.from(layers, (layer) => {
    const shelf = (LAYER_SHELVES[layer] ?? LAYER_SHELVES[0]).z;
    return { x: spread(160), y: spread(160), z: shelf + spread(30), vx: 0, vy: 0, vz: 0, shelf };
  });
  if (known) startFrom(bodies, known, links);
  const springs = Array.from({ length: links.length / 2 }, (_, i) => ({
    source: links[2 * i]!,
    target: links[2 * i + 1]!,
  }));
  const simulation = forceSimulation<Body>(bodies, 3)
    .force('link', forceLink<Body>(springs).distance(78).strength(0.4))
    .force('charge', createRepulsion(-110, 340))
    .force('center', forceCenter<Body>().strength(0.22))
    .force('z', forceZ<Body>(({ shelf }) => shelf).strength(0.35))
    .alpha(known ? WARM_ALPHA : 1)
    .alphaDecay(0.024)
    .stop();

  let made = 0;
  let done = false;
  const settle = () => {
    if (done) return;
    done = true;
    for (const body of bodies) {
      const reach = Math.hypot(body.x, body.y);
      if (reach <= FORCE_LAYOUT_MAX_RADIUS) continue;
      body.x *= FORCE_LAYOUT_MAX_RADIUS / reach;
      body.y *= FORCE_LAYOUT_MAX_RADIUS / reach;
    }
  };
  const advance = (ms: number) => {
    const start = performance.now();
    while (made < ticks) {
      simulation.tick();
      made = isStill(bodies) ? ticks : made + 1;
      if (performance.now() - start >= ms) break;
    }
    if (made >= ticks) settle();
    return done;
  };
  return {
    advance,
    finish: () => void advance(Number.POSITIVE_INFINITY),
    get done() {
      return done;
    },
    get remaining() {
      return ticks - made;
    },
    positions() {
      const positions = new Float32Array(bodies.length * 3);
      for (const [i, { x, y, z }] of bodies.entries()) positions.set([x, y, z], i * 3);
      return positions;
    },
  };
}

function isStill(bodies: readonly Body[]): boolean {
  let way = 0;
  for (const { vx, vy, vz } of bodies) way += Math.hypot(vx, vy, vz);
  return way < STILL * bodies.length;
}

/** Known notes stand where they were, new ones beside those they are linked to. */
function startFrom(bodies: Body[], known: Float32Array, links: Uint32Array): void {
  const isKnown = (i: number) => !Number.isNaN(known[i * 3]!);
  const near = bodies.map(() => ({ x: 0, y: 0, z: 0, count: 0 }));
  for (let k = 0; k < links.length; k++) {
    const [i, other] = [links[k]!, links[k ^ 1]!];
    if (isKnown(i) || !isKnown(other)) continue;
    const sum = near[i]!;
    sum.x += known[other * 3]!;
    sum.y += known[other * 3 + 1]!;
    sum.z += known[other * 3 + 2]!;
    sum.count++;
  }
  bodies.forEach((body, i) => {
    const { x, y, z, count } = near[i]!;
    if (isKnown(i)) {
      body.x = known[i * 3]!;
      body.y = known[i * 3 + 1]!;
      body.z = known[i * 3 + 2]!;
    } else if (count > 0) {
      body.x = x / count + spread(20);
      body.y = y / count + spread(20);
      body.z = z / count + spread(20);
    }
  });
}

/** Anywhere up to `reach` on either side. */
function spread(reach: number): number {
  return (Math.random() * 2 - 1) * reach;
}
