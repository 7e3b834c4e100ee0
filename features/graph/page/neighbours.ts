// Who is linked to whom, found note by note when somebody asks: of a large vault few notes are ever
// looked at.

import type { GraphNode } from '../common/types.ts';

export type Neighbours = Pick<ReadonlyMap<string, ReadonlySet<string>>, 'get'>;

/** Links of the note `leftOut` do not count. */
export function findNeighbours(nodes: readonly GraphNode[], leftOut?: string): Neighbours {
  const found = new Map<string, ReadonlySet<string>>();
  let places: ReadonlyMap<string, number> | undefined;
  return {
    get(id) {
      places ??= new Map(nodes.map((node, i) => [node.id, i]));
      const place = places.get(id);
      if (place === undefined) return undefined;
      const known = found.get(id);
      if (known) return known;
      const { incoming_links: from, outgoing_links: to } = nodes[place]!;
      // In the order of the graph's edges.
      const isEarlier = (other: string) => places!.get(other)! < place;
      const near = new Set([...from.filter(isEarlier), ...to, ...from]);
      for (const other of [id, leftOut]) if (other !== undefined) near.delete(other);
      if (id === leftOut) near.clear();
      found.set(id, near);
      return near;
    },
  };
}
