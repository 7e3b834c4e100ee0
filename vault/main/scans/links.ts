// The notes of a vault and the links between them.

import { createPacer } from '#base/main/slices.ts';
import type { WikilinkEdges } from '#contract/channels/vault-scans.ts';
import { startWikilinkIndex } from '../../common/links/wikilinks.ts';
import { noteBaseName } from '../../common/paths/entries.ts';
import { factsOf, type HandedNote } from '../catalogue/catalogued-note.ts';

/**
 * Each pair of linked notes once, in the order of the first link between the two. All notes tell what
 * a link means; the answer may hold only those `among` some.
 */
export async function linkGraph(
  notes: readonly HandedNote[],
  among?: ReadonlySet<string>,
): Promise<Pick<WikilinkEdges, 'nodes' | 'edges'>> {
  const pacer = createPacer();
  const index = startWikilinkIndex();
  const nodes: WikilinkEdges['nodes'] = [];
  for (const { path } of notes) {
    index.add(path);
    if (!among || among.has(path)) nodes.push({ id: path, label: noteBaseName(path) });
    if (pacer.isDue()) await pacer.rest();
  }
  // Pairs as numbers: a hundred thousand small texts would hold up everybody else.
  const places = new Map(notes.map(({ path }, place) => [path, place]));
  const edges: WikilinkEdges['edges'] = [];
  const known = new Map<number, (typeof edges)[number]>();
  for (const [place, note] of notes.entries()) {
    if (among && !among.has(note.path)) continue;
    for (const link of factsOf(note).links) {
      const other = index.resolve(link, note.path);
      if (other === null || other === note.path) continue;
      if (among && !among.has(other)) continue;
      const [from, to] = [place, places.get(other)!].sort((a, b) => a - b) as [number, number];
      const pair = from * notes.length + to;
      let edge = known.get(pair);
      if (!edge) {
        const [source, target] = other < note.path ? [other, note.path] : [note.path, other];
        edge = { source, target, weight: 0 };
        known.set(pair, edge);
        edges.push(edge);
      }
      edge.weight++;
    }
    if (pacer.isDue()) await pacer.rest();
  }
  return { nodes, edges };
}
