// What the page asks of the planner, and how it tells that the answer would be the same as before.

import type { GraphData } from '../../../common/graph/types.ts';
import { isIndexInfra } from '../../../common/paths/index-infra.ts';
import { archetypeOfSystem } from '../../../common/structure/systems.ts';
import { readStoredJson, readStoredString } from '../../core/storage/index.ts';
import type { Organization } from './fringe.ts';
import { fnv1a32, hashNumbers } from './geometry.ts';
import type { NoteColumns, PlanRequest } from './plan.ts';
import type { SimilarityMap } from './weights.ts';

/** Raised when the same graph is laid out differently: kept plans are then left alone. */
const LAYOUT_VERSION = 3;

export interface LayoutOptions {
  similarity: SimilarityMap | null;
  islets: boolean;
  planets: boolean;
  belt: boolean;
}

/** `frozen` keeps planets as they are. */
export function createRequest(
  { nodes, edges }: GraphData,
  { similarity, islets, planets, belt }: LayoutOptions,
  frozen: boolean,
): PlanRequest {
  const placeOf = new Map(nodes.map(({ id }, i) => [id, i]));
  const links: number[] = [];
  for (const { source, target } of edges) {
    const [from, to] = [placeOf.get(source), placeOf.get(target)];
    if (from !== undefined && to !== undefined) links.push(from, to);
  }
  const columns: NoteColumns = [
    nodes.map(({ id }) => id),
    nodes.map(({ id, title }) => title || id),
    nodes.map(({ tags }) => tags ?? []),
  ];
  return {
    notes: JSON.stringify(columns),
    links: Uint32Array.from(links),
    organization: readOrganization(),
    degrees: linkCounts(nodes),
    anchorCache: readStoredString('MULTISPHERE_ANCHORS'),
    similarity,
    islets,
    planets: planets ? { frozen } : null,
    belt,
  };
}

/** Links of each note in both directions, those of indexes aside: they lead to everything. */
function linkCounts(nodes: GraphData['nodes']): Uint32Array {
  const infra = new Set(nodes.flatMap(({ id }) => (isIndexInfra(id) ? [id] : [])));
  const isReal = (id: string) => !infra.has(id);
  return Uint32Array.from(nodes, ({ outgoing_links: to = [], incoming_links: from = [] }) =>
    infra.size === 0
      ? to.length + from.length
      : to.filter(isReal).length + from.filter(isReal).length,
  );
}

/** The same for the same graph, laid out in the same way. */
export function signatureOf({ notes, links, organization, ...options }: PlanRequest): string {
  const { islets, planets, belt, similarity } = options;
  return JSON.stringify([
    ...[LAYOUT_VERSION, fnv1a32(notes), hashNumbers(links), links.length],
    ...[organization, islets, planets !== null, belt, similarity?.size],
  ]);
}

export function readOrganization(): Organization {
  const system = readStoredJson<unknown>('ORGANIZATION_SYSTEM', null);
  if (!system) return { archetype: 'flow', archetypeSource: 'default' };
  return { archetype: archetypeOfSystem(system), archetypeSource: 'profile' };
}
