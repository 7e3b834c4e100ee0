// Where the vault is alive: how warm each note is by its links and by how lately it changed, and the
// relief that all of them make together.

import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import type { GraphNode } from '../../common/types.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import type { GraphViewState } from '../view-state.ts';

export type HeatModel = ReturnType<typeof createHeatModel>;

type HeatNode = Pick<GraphNode, 'id'> &
  Partial<Pick<GraphNode, 'connections' | 'outgoing' | 'backlinks' | 'layer_index' | 'mtime'>>;

/** The relief is this many squares wide, for a ground of this many units. */
export const RELIEF_SIZE = 256;
export const TERRAIN_SIZE = 1180;
export const TERRAIN_ELEVATION = 230;
/** Notes float this high above the relief. */
const NOTE_LIFT = 10;

const RECENT_SECONDS = 30 * 86_400;
const DAY = 86_400;
/** A note outside the chosen days keeps this share of its warmth. */
const OLD_SHARE = 0.08;
const LEAST_HEAT = 0.03;
/** The share of notes that count as the best linked: measured by a single one, all others would be cold. */
const HUBS = 0.01;
const PULSE_REACH = 180;
const PULSE_STRENGTH = 1.4;
const KERNELS = 24;

/**
 * The warmth of each note, 0 to 1. `days`: 0 for all time. Ages count from the newest note. Indexes
 * lead to everything and are written all the time: they stay cold.
 */
export function heatOfNotes(
  nodes: readonly HeatNode[],
  days: number,
  ages = agesOfNotes(nodes),
): Map<string, number> {
  const own = ownNotes(nodes);
  const most = (value: (node: HeatNode) => number) => {
    const values = Float64Array.from(own, value).sort();
    return Math.max(1, values[values.length - 1 - Math.floor(values.length * HUBS)] ?? 0);
  };
  const linksOf = ({ outgoing = 0, backlinks = 0 }: HeatNode) => outgoing + backlinks;
  const connections = most((node) => node.connections ?? 0);
  const links = most(linksOf);
  const heat = new Map(nodes.map(({ id }) => [id, 0]));
  for (const node of own) {
    const base =
      0.55 * Math.min(1, (node.connections ?? 0) / connections) +
      0.4 * Math.min(1, linksOf(node) / links) +
      (0.05 * (node.layer_index ?? 0)) / 3;
    const age = ages.get(node.id)! * DAY;
    let warmth = base * (0.18 + 0.82 * Math.exp(-age / RECENT_SECONDS));
    if (days > 0 && age > days * DAY) warmth *= OLD_SHARE;
    if (warmth > 0.78) warmth = 0.78 + (warmth - 0.78) * 0.55;
    heat.set(node.id, Math.min(1, warmth) ** 1.25);
  }
  return heat;
}

/** Days since each note changed, seen from the newest one. */
function agesOfNotes(nodes: readonly HeatNode[]): Map<string, number> {
  const newest = ownNotes(nodes).reduce((latest, { mtime = 0 }) => Math.max(latest, mtime), 0);
  return new Map(nodes.map(({ id, mtime = 0 }) => [id, Math.max(0, newest - mtime) / DAY]));
}

function ownNotes(nodes: readonly HeatNode[]): HeatNode[] {
  return nodes.filter(({ id }) => !isIndexInfra(id));
}

export function createHeatModel(
  nodes: readonly HeatNode[],
  notes: ReadonlyMap<string, NoteNode>,
  state: GraphViewState,
) {
  const relief = new Float32Array(RELIEF_SIZE * RELIEF_SIZE);
  const kernels = Array.from({ length: KERNELS + 1 }, (_, i) => createKernel(i / KERNELS));
  let heat = new Map<string, number>();
  let ages = new Map<string, number>();
  let signature = '';

  return {
    relief,
    heatOf: (id: string) => heat.get(id) ?? 0,
    ageOf: (id: string) => ages.get(id) ?? 0,
    get values(): ReadonlyMap<string, number> {
      return heat;
    },
    computeValues(): void {
      ages = agesOfNotes(nodes);
      heat = heatOfNotes(nodes, state.timeFilterDays, ages);
      signature = '';
    },
    /** Raises the relief anew when something changed since; answers whether it did. */
    updateRelief(changes: number): boolean {
      const now = `${changes} ${state.selectedId} ${state.heatPulse.toFixed(2)}`;
      if (now === signature) return false;
      signature = now;
      raise();
      return true;
    },
  };

  function raise(): void {
    relief.fill(0);
    const chosen = state.selectedId === null ? undefined : notes.get(state.selectedId);
    const pulse = chosen ? state.heatPulse : 0;
    for (const { visible, userData } of notes.values()) {
      let warmth = heat.get(userData.id) ?? 0;
      if (warmth < LEAST_HEAT || !visible) continue;
      const { x, y } = userData.forceHome;
      if (pulse > 0) {
        const away = Math.hypot(x - chosen!.userData.forceHome.x, y - chosen!.userData.forceHome.y);
        const near = Math.max(0, 1 - away / PULSE_REACH);
        warmth = Math.min(1, warmth * (1 + pulse * near * PULSE_STRENGTH));
      }
      splat(squareOf(x), squareOf(y), warmth);
    }
    for (const { userData } of notes.values()) {
      const { x, y } = userData.forceHome;
      userData.terrainY = heightAt(x, y) * TERRAIN_ELEVATION + NOTE_LIFT;
    }
  }

  /** Peaks never add up: of two side by side the higher one counts. */
  function splat(column: number, row: number, warmth: number): void {
    const { reach, shape } = kernels[Math.round(warmth * KERNELS)]!;
    const wide = 2 * reach + 1;
    const [x0, x1] = [Math.max(0, column - reach), Math.min(RELIEF_SIZE - 1, column + reach)];
    const [y0, y1] = [Math.max(0, row - reach), Math.min(RELIEF_SIZE - 1, row + reach)];
    for (let y = y0; y <= y1; y++) {
      let from = (y - row + reach) * wide + x0 - column + reach;
      let to = y * RELIEF_SIZE + x0;
      for (let x = x0; x <= x1; x++, from++, to++) {
        const height = warmth * shape[from]!;
        if (height > relief[to]!) relief[to] = height;
      }
    }
  }

  function heightAt(x: number, y: number): number {
    const clamp = (square: number) => Math.max(0, Math.min(RELIEF_SIZE - 1, square));
    return relief[clamp(squareOf(y)) * RELIEF_SIZE + clamp(squareOf(x))]!;
  }
}

function squareOf(position: number): number {
  return Math.floor(((position + TERRAIN_SIZE / 2) * RELIEF_SIZE) / TERRAIN_SIZE);
}

/** The hill of a note: the warmer, the wider. */
function createKernel(warmth: number): { reach: number; shape: Float32Array } {
  const sigma = 2 + 3.5 * warmth;
  const reach = Math.ceil(2.4 * sigma);
  const wide = 2 * reach + 1;
  const shape = new Float32Array(wide * wide);
  for (let y = -reach; y <= reach; y++) {
    for (let x = -reach; x <= reach; x++) {
      const distance = x * x + y * y;
      const isNear = distance <= (2.4 * sigma) ** 2;
      const height = isNear ? Math.exp(-distance / (2 * sigma * sigma)) : 0;
      shape[(y + reach) * wide + x + reach] = height;
    }
  }
  return { reach, shape };
}
