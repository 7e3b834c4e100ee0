// Completes notes that know where they link to: who links to them, and one edge for each pair.

import type { ConnectedGraph, GraphEdge, GraphNode } from './types.ts';

/** A note of the graph before its neighbours are known. */
export type LinkedNote = Pick<
  GraphNode,
  'id' | 'title' | 'tags' | 'frontmatter' | 'outgoing_links' | 'mtime'
>;

/**
 * Pauses often, so that a large vault can be done in slices; returns the graph. `places` tells for each
 * note where in the list those stand that it links to.
 */
export function* connectNotes(
  notes: readonly LinkedNote[],
  places: Iterable<readonly number[]> = placesOfLinks(notes),
): Generator<void, ConnectedGraph> {
  const nodes = notes.map(createNode);
  yield;
  const edges: GraphEdge[] = [];
  const isNewPair = createPairs(nodes.length);
  let i = 0;
  for (const targets of places) {
    const node = nodes[i]!;
    for (const place of targets) {
      const other = nodes[place]!;
      other.incoming_links.push(node.id);
      other.backlinks++;
      if (!isNewPair(i, place)) continue; // linked both ways: one edge
      edges.push({ source: node.id, target: other.id });
      node.connections++;
      other.connections++;
    }
    if (i % 100 === 99) yield;
    i++;
  }
  return { nodes, edges };
}

function* placesOfLinks(notes: readonly LinkedNote[]): Generator<number[]> {
  const placeOf = new Map(notes.map(({ id }, i) => [id, i]));
  for (const { outgoing_links: links } of notes) yield links.map((id) => placeOf.get(id)!);
}

/** Tells whether two notes are met for the first time. Ask for one note after the other. */
export function createPairs(notes: number): (from: number, to: number) => boolean {
  /** The notes before each that link to it. */
  const linkers = Array.from({ length: notes }, (): number[] => []);
  /** The last note that met each. */
  const met = new Int32Array(notes).fill(-1);
  let last = -1;
  return (from, to) => {
    if (from !== last) for (const linker of linkers[from]!) met[linker] = from;
    last = from;
    if (to > from) linkers[to]!.push(from);
    const isNew = met[to] !== from;
    met[to] = from;
    return isNew;
  };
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
export function layerOf(id: string): number {
  const number = /^\d{1,2}\b/.exec(id);
  return number ? Math.min(Math.max(Number(number[0]) - 1, 0), 3) : 0;
}
