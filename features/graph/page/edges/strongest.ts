// Of more links than anyone can tell apart, those that matter most.

import type { GraphEdge } from '../../common/types.ts';
import type { GraphScene } from '../graph-scene.ts';

/** At most `most` links: first one for every note, then all others, the best linked notes first. */
export function strongestLinks(
  { nodeById, adjacency }: Pick<GraphScene, 'nodeById' | 'adjacency'>,
  most: number,
): readonly GraphEdge[] {
  const bestFirst = [...nodeById.values()].sort((a, b) => b.connections - a.connections);
  const ranks = new Map<string, number>();
  const partners: (string | undefined)[] = [];
  const links: GraphEdge[] = [];
  for (const { id } of bestFirst) {
    let best = ranks.size;
    let partner: string | undefined;
    for (const other of adjacency.get(id) ?? []) {
      const rank = ranks.get(other);
      if (rank === undefined || rank >= best) continue;
      best = rank;
      partner = other;
    }
    ranks.set(id, ranks.size);
    partners.push(partner);
    if (partner !== undefined && links.push({ source: partner, target: id }) === most) return links;
  }
  for (const [rank, { id }] of bestFirst.entries()) {
    for (const other of adjacency.get(id) ?? []) {
      const isNext = ranks.get(other)! < rank && other !== partners[rank];
      if (isNext && links.push({ source: other, target: id }) === most) return links;
    }
  }
  return links;
}
