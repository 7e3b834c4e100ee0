// The vault's graph for the pages: the last one at once, a fresh one on request.

import { buildLiveGraph } from '../lib/graph/build.ts';
import { readGraphCache, writeGraphCache } from '../lib/graph/cache.ts';
import { handleTrusted } from '../lib/ipc/guard.ts';
import { handleTyped } from '../lib/ipc/handle-typed.ts';
import { pushToMain } from '../lib/ipc/main-window.ts';
import { createTurns } from '../lib/turns.ts';

export function registerGraphHandlers(vaultRoot: string): void {
  const buildLive = createTurns(async () => {
    const start = performance.now();
    const graph = await buildLiveGraph(vaultRoot, (done, total) =>
      pushToMain('graph:buildProgress', { done, total }),
    );
    await writeGraphCache(vaultRoot, graph);
    const { nodes, edges } = graph;
    const time = Math.round(performance.now() - start);
    console.log(
      `[orvane] graph:buildLive — ${nodes.length} nodes · ${edges.length} edges · ${time}ms`,
    );
    return graph;
  });
  handleTrusted('graph:readCache', () => readGraphCache(vaultRoot));
  handleTyped('graph:buildLive', buildLive);
}
