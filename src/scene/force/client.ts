// Runs the free layout beside the page, from where the last run left the notes.

import type { GraphData } from '../../../common/graph/types.ts';
import { isIndexInfra } from '../../../common/paths/index-infra.ts';
import { readKept, writeKept } from '../kept-universe.ts';
import { fnv1a32 } from '../layout/geometry.ts';
import type { ForceGraph } from './run.ts';
import { createForceLayout } from './run.ts';
import type { ForceReport } from './worker.ts';

/** Positions hold three numbers for each id. */
export type ForceListener = (ids: readonly string[], positions: Float32Array) => void;

const KEPT_POSITIONS = 'force';
/** A run that is cut short begins the next one from its last kept report. */
const REPORTS_KEPT = 10;
/** Where there is no other thread, the page works this long at a time. */
const SLICE_MS = 12;

interface KeptPositions {
  ids: string[];
  positions: Float32Array;
  /** Tells whether the links are still the same; empty when the run was not over. */
  signature: string;
}

const stats = { spentMs: 0, settledAt: 0, pending: false };

/** What the free layout costs, in milliseconds, and whether it still runs. */
export function forceLayoutStats(): Readonly<typeof stats> {
  return { ...stats };
}

/** Calls about once a second, and at the end. Returns what stops it. */
export function startForceLayout({ nodes, edges }: GraphData, onMove: ForceListener): () => void {
  let stop = () => {};
  let stopped = false;
  const ids = nodes.map(({ id }) => id);
  const placeOf = new Map(ids.map((id, i) => [id, i]));
  // The index links to every note: it would pull all of them together.
  const ends = edges.flatMap(({ source, target }) => {
    const [from, to] = [placeOf.get(source), placeOf.get(target)];
    const isReal = !isIndexInfra(source) && !isIndexInfra(target);
    return isReal && from !== undefined && to !== undefined ? [from, to] : [];
  });
  const links = Uint32Array.from(ends);
  const signature = `${fnv1a32(ids.join())}-${fnv1a32(links.join())}`;

  const begin = async () => {
    const kept = await readKept<KeptPositions>(KEPT_POSITIONS);
    if (stopped) return;
    if (kept?.signature === signature) {
      onMove(ids, kept.positions);
      return;
    }
    const graph: ForceGraph = { layers: Uint8Array.from(nodes, (n) => n.layer_index ?? 0), links };
    if (kept) graph.known = knownPositions(placeOf, kept);
    const start = performance.now();
    let reports = 0;
    stats.pending = true;
    stop = run(graph, ({ positions, done }) => {
      stats.spentMs = performance.now() - start;
      onMove(ids, positions);
      reports++;
      if (done) {
        stats.pending = false;
        stats.settledAt = performance.now();
      } else if (reports % REPORTS_KEPT !== 0) return;
      const kept: KeptPositions = { ids, positions, signature: done ? signature : '' };
      void writeKept(KEPT_POSITIONS, kept);
    });
  };
  begin().catch((error) => console.warn('[force-layout]', error));
  return () => {
    stopped = true;
    stats.pending = false;
    stop();
  };
}

function knownPositions(placeOf: ReadonlyMap<string, number>, kept: KeptPositions): Float32Array {
  const known = new Float32Array(placeOf.size * 3).fill(Number.NaN);
  kept.ids.forEach((id, i) => {
    const place = placeOf.get(id);
    if (place !== undefined) known.set(kept.positions.subarray(i * 3, i * 3 + 3), place * 3);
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
  worker.onmessage = ({ data }: MessageEvent<ForceReport>) => {
    if (data.done) worker.terminate();
    onReport(data);
  };
  worker.postMessage(graph);
  return () => worker.terminate();
}

function runInSlices(graph: ForceGraph, onReport: (report: ForceReport) => void): () => void {
  const layout = createForceLayout(graph);
  let timer = setTimeout(function slice() {
    if (layout.advance(SLICE_MS)) onReport({ positions: layout.positions(), done: true });
    else timer = setTimeout(slice, SLICE_MS);
  });
  return () => clearTimeout(timer);
}
