// The vault's graph for the pages: the last one at once, a fresh one on request.

import { createHash } from 'node:crypto';
import { packGraph } from '../../common/graph/packed.ts';
import { buildLiveGraph } from '../lib/graph/build.ts';
import { readGraphCache, readPackedGraph, writeGraphCache } from '../lib/graph/cache.ts';
import { handleTrusted } from '../lib/ipc/guard.ts';
import { handleTyped } from '../lib/ipc/handle-typed.ts';
import { pushToMain } from '../lib/ipc/main-window.ts';
import { inSlices } from '../lib/slices.ts';
import { createTurns } from '../lib/turns.ts';

export function registerGraphHandlers(vaultRoot: string): void {
  let isWatched = false; // somebody waits for the next build and sees how far it is
  let kept: string | undefined; // revision of the graph on disk, or on its way there
  let writing = Promise.resolve();
  const build = createTurns(async () => {
    const start = performance.now();
    const tells = isWatched;
    isWatched = false;
    const graph = await buildLiveGraph(vaultRoot, (done, total) => {
      if (tells) pushToMain('graph:buildProgress', { done, total });
    });
    const text = await inSlices(packGraph(graph));
    const revision = revisionOf(text);
    if (tells || revision !== kept) {
      writing = writing.then(() => writeGraphCache(vaultRoot, graph, text)); // nobody waits for it
    }
    kept = revision;
    const { nodes, edges } = graph;
    const time = Math.round(performance.now() - start);
    console.log(
      `[orvane] graph:buildLive — ${nodes.length} nodes · ${edges.length} edges · ${time}ms`,
    );
    return { graph, text, revision };
  });

  handleTrusted('graph:readCache', async (_event, form) => {
    const text = form === 'packed' ? await readPackedGraph(vaultRoot) : null;
    if (text === null) return readGraphCache(vaultRoot);
    kept = revisionOf(text);
    return { revision: kept, text };
  });
  handleTyped('graph:buildLive', async (_event, options) => {
    const isPacked = typeof options === 'object' && options !== null && 'known' in options;
    isWatched ||= !isPacked || options.known === null;
    const { graph, text, revision } = await build();
    if (!isPacked) return graph;
    return { revision, text: revision === options.known ? null : text };
  });
}

function revisionOf(text: string): string {
  return createHash('sha1').update(text).digest('hex');
}
