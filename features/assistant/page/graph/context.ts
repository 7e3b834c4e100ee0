// What a model is told of the universe, and asked about it.

import { backlinksOf } from '#features/graph/common/backlinks.ts';
import type { NoteNode, NoteNodes } from '#features/notes/page/note/note-lists.ts';
import { topFolderOf } from '#vault/common/paths/entries.ts';
import { GLOBAL_ACTIONS, NODE_ACTIONS } from './actions.ts';

export interface GraphRequest {
  /** Of a button, or `free` for a question in the user's own words. */
  action: string;
  /** Null for the whole vault. */
  nodeId: string | null;
  /** Empty when a button asks. */
  question: string;
}

export interface NoteGraph {
  /** In the order of the graph. */
  nodeById: NoteNodes;
  adjacency: Pick<ReadonlyMap<string, ReadonlySet<string>>, 'get'>;
}

const SHOWN_LINKS = 20;
const SHOWN_NEIGHBOURS = 24;
const SHOWN_MEMBERS = 81;
const SHOWN_HUBS = 50;
const FORM =
  'Respond in the required structured format (Summary / Insights / Suggestions / optional New Nodes / optional New Links).';

export function graphPrompt(
  { action, nodeId, question }: GraphRequest,
  graph: NoteGraph,
): { instruction: string; context: string } {
  const actions = nodeId === null ? GLOBAL_ACTIONS : NODE_ACTIONS;
  const { instruction } = actions.find(({ id }) => id === action) ?? actions[0];
  if (nodeId !== null && action === 'cluster') {
    return { instruction, context: clusterBlock(graph, nodeId) };
  }
  return {
    instruction: question ? `${question}\n\n${FORM}` : instruction,
    context: nodeId === null ? vaultBlock(graph) : nodeBlock(graph, nodeId),
  };
}

export function nameOf({ title, id }: NoteNode): string {
  return title || id;
}

function nodeBlock({ nodeById, adjacency }: NoteGraph, id: string): string {
  const node = nodeById.get(id);
  if (!node) return '';
  const near = adjacency.get(id) ?? new Set();
  const names = (ids: Iterable<string> = [], most: number) =>
    [...ids]
      .flatMap((other) => nodeById.get(other) ?? [])
      .slice(0, most)
      .map(nameOf)
      .join(' | ');
  return [
    ['SELECTED NODE', nameOf(node)],
    ['PATH', id],
    ['TAGS', node.tags?.join(', ')],
    ['LAYER', Number.isFinite(node.layer_index) ? `L${node.layer_index}` : ''],
    ['OUTGOING LINKS', names(node.outgoing_links, SHOWN_LINKS)],
    ['BACKLINKS', names(backlinksOf(node), SHOWN_LINKS)],
    [`GRAPH NEIGHBORS (${near.size})`, names(near, SHOWN_NEIGHBOURS)],
  ]
    .filter(([, value]) => value)
    .map((line) => line.join(': '))
    .join('\n');
}

/** The notes of a top folder belong together. */
function clusterBlock({ nodeById }: NoteGraph, id: string): string {
  const node = nodeById.get(id);
  if (!node) return '';
  const cluster = topFolderOf(id);
  const members = [...nodeById.values()]
    .filter((other) => topFolderOf(other.id) === cluster)
    .slice(0, SHOWN_MEMBERS);
  return [
    `CLUSTER: ${cluster || '/'}`,
    `MEMBER COUNT (sampled): ${members.length}`,
    `MEMBERS: ${members.map(nameOf).join(' | ')}`,
    `ANCHOR NODE: ${nameOf(node)}`,
  ].join('\n');
}

function vaultBlock({ nodeById }: NoteGraph): string {
  const hubs = [...nodeById.values()]
    .sort((a, b) => (b.backlinks ?? 0) - (a.backlinks ?? 0))
    .slice(0, SHOWN_HUBS);
  return [
    'GLOBAL VAULT ANALYSIS',
    `TOTAL NODES: ${nodeById.size}`,
    `TOP ${SHOWN_HUBS} CONNECTED NODES: ${hubs.map(nameOf).join(' | ')}`,
  ].join('\n');
}
