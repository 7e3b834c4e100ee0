// Builds the graph of the vault from its notes: one node a note, one edge a pair of linked notes.

import type { GraphData, GraphEdge, GraphNode } from '../../../common/graph/types.ts';
import { startWikilinkIndex } from '../../../common/notes/wikilinks.ts';
import { createPacer } from '../slices.ts';
import { factsOf, listNotes, MOST_NOTES, type NoteFacts, readNote } from './notes.ts';

/** Notes read at a time. */
const CHUNK = 32;

export async function buildLiveGraph(
  root: string,
  onProgress: (done: number, total: number) => void = () => {},
): Promise<GraphData> {
  const pacer = createPacer();
  const paths = await listNotes(root);
  if (paths.length === MOST_NOTES) {
    console.warn(`[orvane] graph: only the first ${MOST_NOTES} notes are shown`);
  }
  const index = startWikilinkIndex();
  for (const path of paths) {
    index.add(path);
    if (pacer.isDue()) await pacer.rest();
  }

  const nodes = new Map<string, GraphNode>();
  for (let i = 0; i < paths.length; i += CHUNK) {
    const batch = paths.slice(i, i + CHUNK);
    const notes = await Promise.all(batch.map((path) => readNote(root, path)));
    for (const [j, path] of batch.entries()) {
      const { text, mtime } = notes[j]!;
      const { links, ...facts } = factsOf(path, text);
      const targets = new Set(links.map((link) => index.resolve(link, path)));
      targets.delete(null);
      targets.delete(path);
      nodes.set(path, createNode(path, facts, [...targets] as string[], mtime));
      if (pacer.isDue()) await pacer.rest();
    }
    onProgress(Math.min(i + CHUNK, paths.length), paths.length);
  }

  const edges: GraphEdge[] = [];
  const pairs = new Set<string>();
  for (const node of nodes.values()) {
    for (const target of node.outgoing_links) {
      const other = nodes.get(target)!;
      other.incoming_links.push(node.id);
      other.backlinks++;
      const pair = node.id < target ? `${node.id}\x1f${target}` : `${target}\x1f${node.id}`;
      if (pairs.has(pair)) continue; // linked both ways: one edge
      pairs.add(pair);
      edges.push({ source: node.id, target });
      node.connections++;
      other.connections++;
    }
    if (pacer.isDue()) await pacer.rest();
  }
  return { nodes: [...nodes.values()], edges };
}

function createNode(
  id: string,
  { title, tags, frontmatter }: Omit<NoteFacts, 'links'>,
  outgoing_links: string[],
  mtime: number,
): GraphNode {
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
