// Of more links than anyone can tell apart, those that matter most.

import type { GraphEdge } from '../../../common/graph/types.ts';
import type { GraphScene } from '../graph-scene.ts';

/** At most `most` links, those between the best linked notes first. */
export function strongestLinks(
  { nodeById, adjacency }: Pick<GraphScene, 'nodeById' | 'adjacency'>,
  most: number,
): readonly GraphEdge[] {
  const bestFirst = [...nodeById.values()].sort((a, b) => b.connections - a.connections);
  const links: GraphEdge[] = [];
  const seen = new Set<string>();
  for (const { id } of bestFirst) {
    for (const other of adjacency.get(id) ?? []) {
      if (seen.has(other) && links.push({ source: other, target: id }) === most) return links;
    }
    seen.add(id);
  }
  return links;
}
