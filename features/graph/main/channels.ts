// The vault's graph for the pages: the last one at once, a fresh one on request.

import { createHash } from 'node:crypto';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToMain } from '#base/main/ipc/main-window.ts';
import { inSlices } from '#base/main/slices.ts';
import { createTurns } from '#base/main/turns.ts';
import { linesByUse, unpackGraph } from '../common/packed.ts';
import { buildPackedGraph } from './build.ts';
import { answerKept, findPackedGraph, readGraphCache } from './cache.ts';
import { takeFirstGraph } from './first-graph.ts';
import { countGraph, keepGraph, keepGraphInTime, settleGraph } from './keeper.ts';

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
    const isNew = revision !== kept;
    kept = revision;
    const settle = async () => {
      if (tells) await keepGraph(vaultRoot, { revision, text });
      else if (isNew) keepGraphInTime(vaultRoot, { revision, text });
      const { nodes, edges } = await countGraph(text);
      const time = Math.round(performance.now() - start);
      console.log(`[orvane] graph:buildLive — ${nodes} nodes · ${edges} edges · ${time}ms`);
    };
    settling = settling.then(settle).catch(() => {}); // nobody waits for it; the worker may have ended
    return { text, revision };
  });

  handleTrusted('graph:readCache', async (_event, form) => {
    await settleGraph().catch(() => {}); // the last one may still wait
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
