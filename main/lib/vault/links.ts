// The links of a vault as pairs of notes.

import type { WikilinkEdges } from '../../../common/channels/vault.ts';
import { startWikilinkIndex } from '../../../common/notes/wikilinks.ts';
import { createPacer } from '../slices.ts';
import { type CataloguedNote, factsOf } from './catalogue.ts';

/** Each pair once, with the number of links between the two, in the order of the first one. */
export async function linkEdges(notes: readonly CataloguedNote[]): Promise<WikilinkEdges['edges']> {
  const pacer = createPacer();
  const index = startWikilinkIndex();
  for (const { path } of notes) {
    index.add(path);
    if (pacer.isDue()) await pacer.rest();
  }
  const edges = new Map<string, WikilinkEdges['edges'][number]>();
  for (const note of notes) {
    for (const link of factsOf(note).links) {
      const other = index.resolve(link, note.path);
      if (other === null || other === note.path) continue;
      const [source, target] = other < note.path ? [other, note.path] : [note.path, other];
      const pair = `${source}\x1f${target}`;
      const edge = edges.get(pair) ?? { source, target, weight: 0 };
      edge.weight++;
      edges.set(pair, edge);
    }
    if (pacer.isDue()) await pacer.rest();
  }
  return [...edges.values()];
}
