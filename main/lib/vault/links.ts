// The notes of a vault and the links between them.

import { basename } from 'node:path';
import type { WikilinkEdges } from '../../../common/channels/vault.ts';
import { startWikilinkIndex } from '../../../common/notes/wikilinks.ts';
import { createPacer } from '../slices.ts';
import { type CataloguedNote, factsOf } from './catalogue.ts';

/** Each pair of linked notes once, in the order of the first link between the two. */
export async function linkGraph(
  notes: readonly CataloguedNote[],
): Promise<Pick<WikilinkEdges, 'nodes' | 'edges'>> {
  const pacer = createPacer();
  const index = startWikilinkIndex();
  const nodes: WikilinkEdges['nodes'] = [];
  for (const { path } of notes) {
    index.add(path);
    nodes.push({ id: path, label: basename(path).replace(/\.md$/i, '') });
    if (pacer.isDue()) await pacer.rest();
  }
  const edges: WikilinkEdges['edges'] = [];
  const bySource = new Map<string, Map<string, (typeof edges)[number]>>();
  for (const note of notes) {
    for (const link of factsOf(note).links) {
      const other = index.resolve(link, note.path);
      if (other === null || other === note.path) continue;
      const [source, target] = other < note.path ? [other, note.path] : [note.path, other];
      const known = bySource.get(source) ?? new Map();
      bySource.set(source, known);
      const edge = known.get(target) ?? { source, target, weight: 0 };
      if (edge.weight++ > 0) continue;
      known.set(target, edge);
      edges.push(edge);
    }
    if (pacer.isDue()) await pacer.rest();
  }
  return { nodes, edges };
}
