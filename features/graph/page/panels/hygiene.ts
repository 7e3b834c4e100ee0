// Notes that need a hand: nobody links to them, or their folder has no map.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import type { FolderCluster } from '../../common/clusters.ts';
import { type InfoNode, isMocName } from './info-rules.ts';

export interface Suggestion {
  type: 'orphan' | 'needs_hub' | 'weak';
  /** Of the note. */
  title: string;
  targetId: string;
  /** Neighbours of a weakly linked note, or notes of a folder without a map. */
  count: number;
}

const MOST = 8;
const MOST_WEAK = 3;
const FEW_LINKS = 2;
const NEEDS_MAP = 5; // notes

/** The most pressing first. */
export function suggestionsOf(
  nodes: readonly InfoNode[],
  clusters: Iterable<FolderCluster>,
): Suggestion[] {
  const { own, known, linksTo, neighbours } = linksAmongOwn(nodes);
  const isPlain = ({ id }: InfoNode) => !isMocName(id);

  const hubs = [...clusters]
    .filter(({ isCoalesced }) => !isCoalesced)
    .map(({ key, ids }) => ({ key, ids: ids.filter((id) => known.has(id)) }))
    .filter(({ ids }) => ids.length >= NEEDS_MAP && !ids.some(isMocName))
    .map(({ key, ids }) => ({
      type: 'needs_hub' as const,
      title: key,
      targetId: ids[0]!,
      count: ids.length,
    }))
    .sort((a, b) => b.count - a.count);
  const orphans = own
    .filter((node) => isPlain(node) && node.id !== 'wiki-index.md')
    .filter((node) => linksTo(node) === 0)
    .map((node) => ({ type: 'orphan' as const, title: titled(node), targetId: node.id, count: 0 }));
  const weak = own
    .filter(isPlain)
    .map((node) => ({ node, count: neighbours(node) }))
    .filter(({ count }) => count < FEW_LINKS)
    .sort((a, b) => a.count - b.count)
    .slice(0, MOST_WEAK)
    .map(({ node, count }) => ({
      type: 'weak' as const,
      title: titled(node),
      targetId: node.id,
      count,
    }));
  return [...hubs, ...orphans, ...weak].slice(0, MOST);
}

/** Notes that no link leads to or from. */
export function looseNotesOf(nodes: readonly InfoNode[]): Suggestion[] {
  const { own, neighbours } = linksAmongOwn(nodes);
  return own
    .filter((node) => neighbours(node) === 0)
    .map((node) => ({ type: 'orphan', title: titled(node), targetId: node.id, count: 0 }));
}

/** The generated index links to every note: its links count for nothing, nor do those of notes that came along. */
function linksAmongOwn(nodes: readonly InfoNode[]) {
  const own = nodes.filter(({ id }) => !isIndexInfra(id) && !isStarterOrTemplatePath(id));
  const known = new Set(own.map(({ id }) => id));
  // Looking at every link of a large vault would hold the page: only those of the others are taken off.
  const others = nodes.filter(({ id }) => !known.has(id));
  const fromOthers = countEach(others.flatMap(({ outgoing_links = [] }) => outgoing_links));
  const besideOthers = countEach(
    others.flatMap(({ outgoing_links = [], incoming_links = [] }) => [
      ...new Set([...outgoing_links, ...incoming_links]),
    ]),
  );
  return {
    own,
    known,
    linksTo: ({ id, backlinks = 0 }: InfoNode) => backlinks - (fromOthers.get(id) ?? 0),
    neighbours: ({ id, connections = 0 }: InfoNode) => connections - (besideOthers.get(id) ?? 0),
  };
}

function titled({ id, title }: InfoNode): string {
  return title || noteBaseName(id);
}

function countEach(ids: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const id of ids) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
}
