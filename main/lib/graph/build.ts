// Builds the graph of the vault from its notes: one node a note, one edge a pair of linked notes.

import { readdir } from 'node:fs/promises';
import type { GraphData, GraphEdge, GraphNode } from '../../../common/graph/types.ts';
import { startWikilinkIndex } from '../../../common/notes/wikilinks.ts';
import { createPacer } from '../slices.ts';
import { type CataloguedNote, factsOf, getCatalogue } from '../vault/catalogue.ts';
import { type ShownFacts, shownFacts } from './notes.ts';

/** A larger vault is shown in part. */
const MOST_NOTES = 50_000;
/** Notes between two reports of progress. */
const CHUNK = 32;

type Progress = (done: number, total: number) => void;

export async function buildLiveGraph(
  root: string,
  onProgress: Progress = () => {},
): Promise<GraphData> {
  const pacer = createPacer();
  const notes = await lookAtNotes(root, onProgress);
  const index = startWikilinkIndex();
  for (const { path } of notes) {
    index.add(path);
    if (pacer.isDue()) await pacer.rest();
  }

  const nodes = new Map<string, GraphNode>();
  for (const [i, note] of notes.entries()) {
    const { path, mtime } = note;
    const facts = factsOf(note);
    const targets = new Set(facts.links.map((link) => index.resolve(link, path)));
    targets.delete(null);
    targets.delete(path);
    nodes.set(path, createNode(path, shownFacts(facts), [...targets] as string[], mtime / 1000));
    const done = i + 1;
    if (done % CHUNK === 0 || done === notes.length) onProgress(done, notes.length);
    if (pacer.isDue()) await pacer.rest();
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

async function lookAtNotes(root: string, onProgress: Progress): Promise<readonly CataloguedNote[]> {
  const patience = performance.now() + 1000; // a quick look is over before anybody wonders
  const { notes, unlistable } = await getCatalogue(root).refresh((done, total) => {
    if (performance.now() > patience) onProgress(done, total);
  });
  if (unlistable.includes('')) await readdir(root); // it says why
  if (notes.length <= MOST_NOTES) return notes;
  console.warn(`[orvane] graph: only the first ${MOST_NOTES} notes are shown`);
  return notes.slice(0, MOST_NOTES);
}

function createNode(
  id: string,
  { title, tags, frontmatter }: ShownFacts,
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
