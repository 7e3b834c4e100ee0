// Where the page's graph comes from: the last one, then fresh ones, each told from the others.

import { nextTask } from '#base/page/next-task.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { GraphData } from '../../common/types.ts';
import { openGraph } from './open-graph.ts';

export interface ReceivedGraph {
  data: GraphData;
  /** Null when the source does not tell: published sites never change. */
  revision: string | null;
}

/** Longest time in one go while a graph is unpacked beside other work. */
const SLICE_MS = 10;

/** The graph as it was last built; null when there is none. Done at once: the start waits for it. */
export async function readLastGraph(): Promise<ReceivedGraph | null> {
  const answer = await getOrvane()?.graph?.readCache?.('packed');
  if (!answer) return null;
  if ('nodes' in answer) return { data: answer, revision: null };
  try {
    const unpacking = openGraph(answer.packed!);
    for (;;) {
      const { done, value } = unpacking.next();
      if (done) return received(value, answer.revision);
    }
  } catch {
    return null; // damaged: it will be built anew
  }
}

/** The graph of the vault as it is now; null when it is still the one of revision `known`. */
export async function readFreshGraph(known: string | null): Promise<ReceivedGraph | null> {
  const answer = await getOrvane()?.graph?.buildLive?.({ known });
  if (!answer) return null;
  if ('nodes' in answer) return { data: answer, revision: null };
  if (answer.packed === null) return null;
  const unpacking = openGraph(answer.packed);
  const slice = known === null ? Number.POSITIVE_INFINITY : SLICE_MS; // the start waits for the first
  for (let start = performance.now(); ; ) {
    const { done, value } = unpacking.next();
    if (done) return received(value, answer.revision);
    if (performance.now() - start < slice) continue;
    await nextTask();
    start = performance.now();
  }
}

function received(data: GraphData, revision: string): ReceivedGraph {
  const [shape] = revision.split('-', 1);
  data.shape = shape; // a copy would ask for every link
  return { data, revision };
}
