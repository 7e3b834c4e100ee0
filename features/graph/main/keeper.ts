// Keeps the graph of the vault for the next start. It weighs megabytes and changes with every sentence
// that one writes: while one works, only now and then one goes to the disk, and the last one at the end.

import type { ThreadModule } from '#base/main/thread.ts';
import { askVaultWorker } from '#vault/main/threads.ts';
import { graphCachePath, type PackedText } from './cache.ts';

const CACHE: ThreadModule<typeof import('./cache.ts')> = new URL('./cache.ts', import.meta.url);

/** After a kill, the next start begins with a graph that is at most so much older. */
const PAUSE_MS = 5 * 60_000;

let waiting: { path: string; graph: PackedText } | undefined;
let timer: NodeJS.Timeout | undefined;
let lastWrite = Number.NEGATIVE_INFINITY;

/** With the record that others may read. */
export async function keepGraph(vaultRoot: string, graph: PackedText): Promise<void> {
  waiting = undefined;
  await askVaultWorker(CACHE, 'writeGraph', [graph, graphCachePath(vaultRoot)]);
}

/** The first one at once, and after each pause the latest. */
export function keepGraphInTime(vaultRoot: string, graph: PackedText): void {
  waiting = { path: graphCachePath(vaultRoot), graph };
  const wait = Math.max(0, lastWrite + PAUSE_MS - performance.now());
  timer ??= setTimeout(() => void settleGraph().catch(() => {}), wait).unref(); // the thread may have ended
}

/** Writes the graph down that waits for it. */
export async function settleGraph(): Promise<void> {
  clearTimeout(timer);
  timer = undefined;
  if (!waiting) return;
  const { path, graph } = waiting;
  waiting = undefined;
  lastWrite = performance.now();
  await askVaultWorker(CACHE, 'writePacked', [graph, path]);
}

export function countGraph(text: string): Promise<{ nodes: number; edges: number }> {
  return askVaultWorker(CACHE, 'countNotesAndLinks', [text]);
}
