// The vault's graph for the pages: the last one at once, a fresh one on request.

import { createHash } from 'node:crypto';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToMain } from '#base/main/ipc/main-window.ts';
import { inSlices } from '#base/main/slices.ts';
import type { ThreadModule } from '#base/main/thread.ts';
import { createTurns } from '#base/main/turns.ts';
import { askVaultWorker } from '#vault/main/threads.ts';
import { linesByUse, unpackGraph } from '../common/packed.ts';
import { buildPackedGraph } from './build.ts';
import { answerKept, findPackedGraph, graphCachePath, readGraphCache } from './cache.ts';
import { takeFirstGraph } from './first-graph.ts';

const KEEPING: ThreadModule<typeof import('./cache.ts')> = new URL('./cache.ts', import.meta.url);

export function registerGraphHandlers(vaultRoot: string): void {
  let isWatched = false; // somebody waits for the next build and sees how far it is
  let kept: string | undefined; // revision of the graph on disk, or on its way there
  let settling = Promise.resolve();

  const build = createTurns(async () => {
    const start = performance.now();
    const tells = isWatched;
    isWatched = false;
    const tell = (done: number, total: number) => {
      if (tells) pushToMain('graph:buildProgress', { done, total });
    };
    const text = await (takeFirstGraph(tell) ?? buildPackedGraph(vaultRoot, tell));
    const revision = revisionOf(text);
    const isNew = tells || revision !== kept;
    kept = revision;
    const settle = async () => {
      const path = isNew ? graphCachePath(vaultRoot) : null;
      const { nodes, edges } = await askVaultWorker(KEEPING, 'keepGraph', [
        { revision, text },
        path,
      ]);
      const time = Math.round(performance.now() - start);
      console.log(`[orvane] graph:buildLive — ${nodes} nodes · ${edges} edges · ${time}ms`);
    };
    settling = settling.then(settle).catch(() => {}); // nobody waits for it; the worker may have ended
    return { text, revision };
  });

  handleTrusted('graph:readCache', async (_event, form) => {
    if (form !== 'packed') return readGraphCache(vaultRoot);
    const found = await findPackedGraph(vaultRoot);
    if (!found) return null; // a page sooner gets a fresh one than this one unpacked
    kept = found.revision;
    return answerKept(found);
  });
  handleTyped('graph:buildLive', async (_event, options) => {
    const isPacked = typeof options === 'object' && options !== null && 'known' in options;
    isWatched ||= !isPacked || options.known === null;
    const { text, revision } = await build();
    if (!isPacked) return inSlices(unpackGraph(text));
    return { revision, packed: revision === options.known ? null : Buffer.from(text) };
  });
}

/** See `PackedGraph`. */
function revisionOf(text: string): string {
  const { shape, rest } = linesByUse(text);
  return `${hashOf(shape)}-${hashOf(rest)}`;
}

function hashOf(lines: readonly string[]): string {
  const hash = createHash('sha1');
  for (const line of lines) hash.update(line);
  return hash.digest('hex');
}
