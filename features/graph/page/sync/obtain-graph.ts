// The graph with which a page starts: the last one at once where there is one, else a fresh one as
// soon as the vault has been read.

import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { preparePlanner } from '../layout/planner.ts';
import { type ReceivedGraph, readFreshGraph, readLastGraph } from './graph-source.ts';

/** The page starts without a graph when the first build takes longer. */
const GRAPH_LIVE_TIMEOUT_MS = 12_000;
const EMPTY: ReceivedGraph = { data: { nodes: [], edges: [] }, revision: null };

/** An empty graph when the vault cannot be read, or not in time. */
export async function obtainGraph(): Promise<ReceivedGraph> {
  const last = await readLastGraph().catch(() => null);
  if (last && last.data.nodes.length > 0) return last;
  preparePlanner(); // nor will there be a plan
  const stop = getOrvane()?.graph?.onBuildProgress?.(({ done, total }) => {
    const status = document.querySelector('#loader .zl-status');
    if (status) status.textContent = translate('loader.indexing', { done, total });
  });
  const building = readFreshGraph(null).catch((error) => {
    console.warn('[orvane] graph:', error);
    return null;
  });
  const timeout = new Promise<null>((resolve) => setTimeout(resolve, GRAPH_LIVE_TIMEOUT_MS, null));
  const first = await Promise.race([building, timeout]);
  stop?.();
  return first ?? EMPTY;
}
