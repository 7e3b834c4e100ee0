// All links at once, as far as the eye can tell them apart: those of the notes in view. After the
// camera has moved on they are chosen anew.

import { Vector3 } from 'three';
import type { GraphScene } from '../graph-scene.ts';
import type { SceneSetup } from '../setup.ts';
import type { GraphViewState } from '../view-state.ts';
import type { LinkBatch } from './batch.ts';
import type { Link } from './links.ts';
import { linksInView, type Spot } from './links-in-view.ts';

/** Fewer are drawn than that, unless a note in view would have none. */
const ENOUGH = 2400;
const MOST = 5200;
/** Made at once; the rest waits for the next frames. */
const LINKS_A_FRAME = 400;
export const ALL_LINKS_BATCHES = MOST / LINKS_A_FRAME;
/** The more there are, the fainter each: their light adds up. */
const ALPHA = 0.22;
const FEW = 2000;
/** Where more links than this meet each is fainter still. */
const CROWD = 24;
/** A view is another one when the camera moved by this share of its distance, and has come to rest. */
const MOVED = 0.12;
const REST = 0.25;
/** Seconds after which links are chosen anew while the camera never rests. */
const PATIENCE = 2.5;
/** Notes further on the far side of the sphere than this are hardly seen: as a cosine. */
const BEHIND = -0.1;

export interface AllLinksOptions {
  setup: Pick<SceneSetup, 'camera' | 'controls'>;
  graph: GraphScene;
  state: GraphViewState;
  batches: readonly LinkBatch[];
  arcBetween(a: string, b: string, alpha: readonly [number, number]): Link | undefined;
}

export function createAllLinks({ setup, graph, state, batches, arcBetween }: AllLinksOptions) {
  const { camera, controls } = setup;
  let links: readonly (readonly [string, string])[] | null = null;
  let drawn = 0;
  /** Where the camera was when they were chosen, and in the last frame. */
  const chosenFrom = [new Vector3(), new Vector3()] as const;
  const last = new Vector3();
  let rest = 0;
  let age = 0;
  const point = new Vector3();

  return {
    /** Notes have other numbers or places. */
    forget(): void {
      links = null;
      drawn = 0;
      for (const { mesh } of batches) mesh.userData.links = 0;
    },
    /** Once a frame while they are shown: thousands of links appear batch by batch. */
    step(dt: number): void {
      rest = last.equals(camera.position) ? rest + dt : 0;
      last.copy(camera.position);
      age += dt;
      if (!links || (hasMoved() && (rest > REST || age > PATIENCE))) {
        choose();
        return;
      }
      if (drawn === batches.length) return;
      const start = drawn * LINKS_A_FRAME;
      const some = links.slice(start, start + LINKS_A_FRAME);
      const alpha = ALPHA * Math.min(1, Math.sqrt(FEW / links.length));
      batches[drawn++]!.draw(
        some.flatMap(([a, b]) => arcBetween(a, b, [alpha / crowdAt(a), alpha / crowdAt(b)]) ?? []),
      );
    },
  };

  function crowdAt(id: string): number {
    return Math.max(1, (graph.nodeById.get(id)?.connections ?? 0) / CROWD);
  }

  function hasMoved(): boolean {
    const reach = camera.position.distanceTo(controls.target) * MOVED;
    const [eye, target] = chosenFrom;
    return eye.distanceTo(camera.position) > reach || target.distanceTo(controls.target) > reach;
  }

  function choose(): void {
    links = linksInView(graph, findSpots(), { few: ENOUGH, most: MOST });
    drawn = 0;
    age = 0;
    chosenFrom[0].copy(camera.position);
    chosenFrom[1].copy(controls.target);
  }

  function findSpots(): Map<string, Spot> {
    const spots = new Map<string, Spot>();
    const eye = point.copy(camera.position).normalize().toArray();
    const isRound = state.layoutMode === 'structured';
    for (const { position, visible, userData } of graph.notes) {
      if (!visible) continue;
      const { x, y, z } = position;
      const facing = (x * eye[0] + y * eye[1] + z * eye[2]) / (position.length() || 1);
      if (isRound && facing < BEHIND) continue;
      point.copy(position).project(camera);
      if (Math.abs(point.x) > 1 || Math.abs(point.y) > 1 || point.z > 1) continue;
      const at = [(point.x * innerWidth) / 2, (point.y * innerHeight) / 2] as const;
      spots.set(userData.id, at);
    }
    return spots;
  }
}
