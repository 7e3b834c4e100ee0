// Runs the free layout beside the page, from where the last run left the notes.

import { fnv1a32 } from '#base/common/fnv1a.ts';
import { idleRunnerStats, kickIdleRunner, runWhenIdle } from '#base/page/idle-runner.ts';
import { isPageStarting } from '#base/page/timeline.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import type { GraphData } from '../../common/types.ts';
import { hashNumbers } from '../layout/geometry.ts';
import { linkPlaces } from '../link-places.ts';
import { readKept, writeKept } from '../sync/kept-universe.ts';
import type { ForceGraph } from './run.ts';
import { createForceLayout } from './run.ts';
import type { ForceReport } from './worker.ts';

/** Positions hold three numbers for each id. */
export type ForceListener = (ids: readonly string[], positions: Float32Array) => void;

const KEPT_POSITIONS = 'positions';
/** A run that is cut short begins the next one from its last kept report. */
const REPORTS_KEPT = 10;
/** The start of the page has more urgent things to do, for so many milliseconds. */
const PATIENCE = 2000;

interface KeptPositions {
  /** A number for each note, from its path: thousands of texts would take the page too long. */
  notes: Uint32Array;
  positions: Float32Array;
  /** Tells whether the links are still the same; empty when the run was not over. */
  signature: string;
  /** Of the graph they were found for: where it is the same, nobody has to look at the links. */
  shape?: string | undefined;
}

/** Of the thread; without one, the idle runner keeps its own. */
const stats = { spentMs: 0, settledAt: 0, pending: false };

/** What the free layout costs, in milliseconds, and whether it still runs. */
export function forceLayoutStats(): Readonly<typeof stats> {
  const idle = idleRunnerStats();
  return {
    spentMs: stats.spentMs + idle.spentMs,
    settledAt: Math.max(stats.settledAt, idle.settledAt),
    pending: stats.pending || idle.pending,
  };
}

/** Calls about once a second, and at the end. Returns what stops it. */
export function startForceLayout(data: GraphData, onMove: ForceListener): () => void {
  let stop = () => {};
  let stopped = false;
  const ids = data.nodes.map(({ id }) => id);
  const layers = Uint8Array.from(data.nodes, (node) => node.layer_index ?? 0);
  const { shape } = data;

  const begin = async () => {
    const kept = await readKept<KeptPositions>(KEPT_POSITIONS);
    await new Promise((resolve) => requestIdleCallback(resolve, { timeout: PATIENCE }));
    if (stopped) return;
    if (kept?.signature && shape && kept.shape === shape) {
      onMove(ids, kept.positions);
      return;
    }
    const links = await linkPlaces(data.edges, placesOf(ids));
    if (stopped) return;
    const keys = Uint32Array.from(ids, fnv1a32);
    const signature = `${hashNumbers(keys)}-${hashNumbers(links)}`;
    if (kept?.signature === signature) {
      onMove(ids, kept.positions);
      if (shape) void writeKept(KEPT_POSITIONS, { ...kept, shape });
      return;
    }
    const graph: ForceGraph = { layers, links };
    if (kept) graph.known = knownPositions(keys, kept);
    let reports = 0;
    stop = run(graph, ({ positions, done }) => {
      onMove(ids, positions);
      reports++;
      if (!done && reports % REPORTS_KEPT !== 0) return;
      const kept: KeptPositions = {
        notes: keys,
        positions,
        shape,
        signature: done ? signature : '',
      };
      void writeKept(KEPT_POSITIONS, kept);
    });
  };
  begin().catch((error) => console.warn('[force-layout]', error));
  return () => {
    stopped = true;
    stop();
  };
}

/** The index leads to every note: it would pull all together. */
function placesOf(ids: readonly string[]): Map<string, number> {
  const placeOf = new Map<string, number>();
  for (const [i, id] of ids.entries()) if (!isIndexInfra(id)) placeOf.set(id, i);
  return placeOf;
}

function knownPositions(keys: Uint32Array, { notes, positions }: KeptPositions): Float32Array {
  const known = new Float32Array(keys.length * 3).fill(Number.NaN);
  const placeOf = new Map(Array.from(notes, (key, i) => [key, i * 3]));
  keys.forEach((key, i) => {
    const place = placeOf.get(key);
    if (place !== undefined) known.set(positions.subarray(place, place + 3), i * 3);
  });
  return known;
}

function run(graph: ForceGraph, onReport: (report: ForceReport) => void): () => void {
  let worker: Worker;
  try {
    worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  } catch {
    return runInSlices(graph, onReport); // published sites allow no workers
  }
  const start = performance.now();
  let hasReported = false;
  const endThread = () => {
    stats.pending = false;
    worker.terminate();
  };
  let stop = endThread;
  stats.pending = true;
  worker.onmessage = ({ data }: MessageEvent<ForceReport>) => {
    hasReported = true;
    stats.spentMs = performance.now() - start;
    if (data.done) {
      stats.settledAt = performance.now();
      endThread();
    }
    onReport(data);
  };
  worker.onerror = () => {
    endThread();
    if (!hasReported) stop = runInSlices(graph, onReport); // there is none to be had
  };
  worker.postMessage(graph);
  return () => stop();
}

function runInSlices(graph: ForceGraph, onReport: (report: ForceReport) => void): () => void {
  const layout = createForceLayout(graph);
  const stop = runWhenIdle(layout, () => onReport({ positions: layout.positions(), done: true }));
  if (!isPageStarting()) kickIdleRunner(); // else the start does, at its end
  return stop;
}
