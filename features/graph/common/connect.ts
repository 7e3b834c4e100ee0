// Completes notes that know where they link to: who links to them, and one edge for each pair.

import type { GraphData, GraphEdge, GraphNode } from './types.ts';

/** A note of the graph before its neighbours are known. */
export type LinkedNote = Pick<
  GraphNode,
  'id' | 'title' | 'tags' | 'frontmatter' | 'outgoing_links' | 'mtime'
>;

/** Pauses often, so that a large vault can be done in slices; returns the graph. */
export function* connectNotes(notes: readonly LinkedNote[]): Generator<void, GraphData> {
  const nodes = notes.map(createNode);
  const placeOf = new Map(nodes.map(({ id }, i) => [id, i]));
  yield;
  const edges: GraphEdge[] = [];
  const pairs = new Set<number>();
  for (const [i, node] of nodes.entries()) {
    for (const target of node.outgoing_links) {
      const place = placeOf.get(target)!;
      const other = nodes[place]!;
      other.incoming_links.push(node.id);
      other.backlinks++;
      const pair = Math.min(i, place) * nodes.length + Math.max(i, place);
      if (pairs.has(pair)) continue; // linked both ways: one edge
      pairs.add(pair);
      edges.push({ source: node.id, target });
      node.connections++;
      other.connections++;
    }
    if (i % 100 === 99) yield;
  }
  return { nodes, edges };
}

function createNode({
  id,
  title,
  tags,
  frontmatter,
  outgoing_links,
  mtime,
}: LinkedNote): GraphNode {
  return {
    id,
    title,
    connections: 0,
    tags,
    frontmatter,
    outgoing_links,
    incoming_links: [],
    outgoing: outgoing_links.length,
    backlinks: 0,
    layer_index: layerOf(id),
    mtime,
  };
}

/** "02. Projects" is the second layer; the fourth takes all that follow. */
function layerOf(id: string): number {
  const number = id.split('/', 1)[0]!.match(/^\d{1,2}\b/);
  return number ? Math.min(Math.max(Number(number[0]) - 1, 0), 3) : 0;
}
