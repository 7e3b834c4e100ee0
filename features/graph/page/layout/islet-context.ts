// What is known of the notes of a domain before they gather into islets, and what an islet is.

import { compareIds } from '#base/common/compare-ids.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import { countSignificantFolders, type Grain, subFolders } from './folders.ts';
import { type Adjacency, realDegree } from './graph.ts';
import type { LayoutPart } from './membership.ts';
import { chooseLayoutWeighting, type IsletSources, type LayoutWeighting } from './weights.ts';

/** More than this nobody can tell apart. */
export const MOST_ISLETS = 24;

export interface Islet {
  key: string;
  name: string;
  ids: string[];
  hubId: string;
  /** Its two best linked notes that do not bear its name. */
  keyIds: string[];
  source: 'folder' | 'similarity' | 'links';
  /** The largest domains that it gathers, besides one of its own name. */
  largest?: string[];
}

/** An islet before it has a name; the first note of the order is its hub. */
export interface IsletGroup {
  key: string;
  hubId: string;
  ids: string[];
  order: string[];
}

export interface IsletContext {
  /** The notes of the domain without its hub, by id. */
  ids: string[];
  members: ReadonlySet<string>;
  degree: (id: string) => number;
  graph: LayoutWeighting;
  /** Whether `folderOf` divides the notes: into sub-folders, or the domains of a region. */
  folderMode: boolean;
  folderOf: ReadonlyMap<string, string>;
  adjacency: Adjacency;
  sources: IsletSources;
  grain: Grain;
  /** The domain of each note in a region that gathers several. */
  domainOf: ReadonlyMap<string, LayoutPart>;
}

export interface DomainNotes {
  ids: readonly string[];
  hubId: string | null;
  adjacency: Adjacency;
  /** Tells notes that count for degrees from indexes and the like. */
  isRealNote: (id: string) => boolean;
  sources: IsletSources;
  /** The whole domains in a region that gathers several. */
  parts?: readonly LayoutPart[];
}

/** Links that count, of each of the notes. */
export function countLinks({ ids, hubId, adjacency, isRealNote }: DomainNotes) {
  const degrees = new Map(ids.map((id) => [id, realDegree(id, adjacency, isRealNote, hubId)]));
  return (id: string) => degrees.get(id) ?? 0;
}

export function buildIsletContext(
  { ids: given, hubId, adjacency, sources, parts = [] }: DomainNotes,
  degree: (id: string) => number,
  grain: Grain,
): IsletContext | null {
  const members = new Set(given);
  if (hubId !== null) members.delete(hubId);
  if (members.size < SCENE_CONSTANTS.MIN_DOMAIN_NOTES) return null;
  const ids = [...members].sort(compareIds);
  const domainOf = new Map(parts.flatMap((part) => part.ids.map((id) => [id, part] as const)));
  const byDomain = new Map(ids.map((id) => [id, domainOf.get(id)?.key ?? '']));
  const byFolder = sources.archetype === 'flow' ? new Map<string, string>() : subFolders(ids);
  const divides = (groups: ReadonlyMap<string, string>) =>
    countSignificantFolders(groups, grain) > 1;
  // Where domains are many, those of a sub-folder lie together.
  const isByDomain = divides(byDomain) && !(parts.length > MOST_ISLETS && divides(byFolder));
  const folderOf = isByDomain ? byDomain : byFolder;
  const folderMode = divides(folderOf);
  const graph = chooseLayoutWeighting(ids, members, adjacency, sources.neighbors);
  return { ids, members, degree, graph, folderMode, folderOf, domainOf, adjacency, sources, grain };
}
