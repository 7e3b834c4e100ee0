// What lies near some notes along their links: the closer, the more it counts.

import type { NoteGraph } from '#vault/common/note-index/graph.ts';

export interface GraphSeed {
  id: string;
  score: number;
}

export interface ExpandedNode extends GraphSeed {
  /** 0 for a seed. */
  hopDistance: number;
  parentSeedId: string;
}

export interface ExpansionOptions {
  /** What is left of a score at each hop. */
  deltaWeights?: readonly number[];
  maxHops?: number;
  maxNodes?: number;
}

type Adjacency = ReadonlyMap<string, readonly { id: string; weight: number }[]>;

const DELTA_WEIGHTS = [1, 0.5, 0.2, 0.05];
const adjacencies = new WeakMap<NoteGraph, Adjacency>();

/** The best first. A note reached on several ways keeps the best of its scores. */
export function expandSeedsOverGraph(
  seeds: readonly GraphSeed[],
  graph: NoteGraph | null,
  {
    deltaWeights = DELTA_WEIGHTS,
    maxHops = Math.max(0, deltaWeights.length - 1),
    maxNodes = Math.max(8, 4 * seeds.length),
  }: ExpansionOptions = {},
): ExpandedNode[] {
  const found = new Map<string, ExpandedNode>();
  for (const { id, score } of seeds) {
    found.set(id, { id, score, hopDistance: 0, parentSeedId: id });
  }
  if (!graph || graph.nodes.length === 0) return [...found.values()];
  const adjacency = graphAdjacency(graph);
  const queue = [...found.values()];
  for (const node of queue) {
    const hopDistance = node.hopDistance + 1;
    const delta = deltaWeights[hopDistance] ?? 0;
    if (hopDistance > maxHops || delta <= 0) continue;
    for (const { id, weight } of adjacency.get(node.id) ?? []) {
      const score = node.score * delta * weight;
      if ((found.get(id)?.score ?? Number.NEGATIVE_INFINITY) >= score) continue;
      const reached = { id, score, hopDistance, parentSeedId: node.parentSeedId };
      found.set(id, reached);
      queue.push(reached);
    }
  }
  return [...found.values()].sort((a, b) => b.score - a.score).slice(0, maxNodes);
}

/** Both ways. */
export function graphAdjacency(graph: NoteGraph): Adjacency {
  const known = adjacencies.get(graph);
  if (known) return known;
  const adjacency = new Map<string, { id: string; weight: number }[]>();
  const join = (from: string, id: string, weight: number) => {
    const neighbours = adjacency.get(from);
    if (neighbours) neighbours.push({ id, weight });
    else adjacency.set(from, [{ id, weight }]);
  };
  for (const { source, target, weight = 1 } of graph.edges) {
    if (!source || !target) continue;
    const sound = weight > 0 ? weight : 1;
    join(source, target, sound);
    join(target, source, sound);
  }
  adjacencies.set(graph, adjacency);
  return adjacency;
}
