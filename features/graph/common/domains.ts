// The domains of a vault: which notes belong together by folder, by a map of contents or by links.

import { runThrough } from '#base/common/steps.ts';
import { baseName, noteBaseName } from '#vault/common/paths/entries.ts';
import {
  isInfrastructureFolderPath,
  isInfrastructureNote,
  stripNamePrefix,
} from '#vault/common/structure/system-notes.ts';
import type { CellMap, CellMerges, WeightedLink } from './cells.ts';
import {
  absorbSmallClusters,
  cellSizes,
  DUST_KEY,
  foldSmallFolderClusters,
  mergeEquivalentClusters,
} from './cells.ts';
import { folderKeys, ROOT_CLUSTER } from './clusters.ts';
import { labelPropagationClusters } from './communities.ts';
import type { DomainNote } from './equivalent-notes.ts';
import { mergeEquivalentNotes } from './equivalent-notes.ts';
import { assignMocCells } from './moc-cells.ts';

/** How the vault is organised: `flow` by links, `order` by folders. */
export type Archetype = 'flow' | 'order';

export type DomainSource = 'moc' | 'folder' | 'cluster';

export interface DomainRecord {
  key: string;
  label: string;
  /** Ascending, never empty. */
  ids: string[];
  source: DomainSource;
  why: {
    theme: string;
    /** The note that gathers the domain: its map of contents, else its best linked note. */
    hubId: string | null;
    noteCount: number;
    /** The groups that merged into this one, as they were before. */
    absorbed: { label: string; count: number }[];
    source: DomainSource;
  };
}

export interface DomainSelection {
  /** The largest first. */
  domains: DomainRecord[];
  notes: readonly DomainNote[];
  edges: readonly WeightedLink[];
  /** The domain of every note that took part, or `DUST_KEY`. */
  cellOf: Map<string, string>;
  cellLabels: Map<string, string>;
  /** The note that stands for each one: itself, unless equal names were merged. */
  aliasOf: Map<string, string>;
  infraExcluded: string[];
}

interface DomainGraph {
  notes: readonly DomainNote[];
  edges: readonly WeightedLink[];
}

interface DomainOptions {
  archetype: Archetype;
  extraInfra?: (id: string) => boolean;
}

export function computeDomains(graph: DomainGraph, options: DomainOptions): DomainSelection {
  return runThrough(domainSteps(graph, options));
}

/** The same in steps. */
export function* domainSteps(
  graph: DomainGraph,
  options: DomainOptions,
): Generator<void, DomainSelection> {
  const folders = new Map<string, boolean>(); // asked once for all their notes
  const isInInfraFolder = (id: string) => {
    const folder = id.slice(0, id.lastIndexOf('/') + 1);
    const known = folders.get(folder) ?? isInfrastructureFolderPath(id);
    folders.set(folder, known);
    return known;
  };
  const isInfra = (id: string) =>
    isInInfraFolder(id) || isInfrastructureNote(id) || options.extraInfra?.(id) === true;
  const kept = graph.notes.filter(({ id }) => !isInfra(id));
  const keptIds = new Set(kept.map(({ id }) => id));
  const keptEdges = graph.edges.filter((e) => keptIds.has(e.source) && keptIds.has(e.target));
  yield;
  const { notes, edges, aliasOf } =
    options.archetype === 'flow'
      ? mergeEquivalentNotes(kept, keptEdges)
      : { notes: kept, edges: keptEdges, aliasOf: new Map(kept.map(({ id }) => [id, id])) };

  yield;
  const eligible = new Set(notes.map(({ id }) => id));
  const mocCells = assignMocCells(graph.notes, graph.edges, { aliasOf, eligible });
  const isMoc = (cell: string) => mocCells.mocs.has(cell);
  const others = notes.filter(({ id }) => !mocCells.cellOf.has(id));
  yield;
  const groups = groupNotes(others, edges, options.archetype);
  yield;

  let cellOf = new Map([...groups.cellOf, ...mocCells.cellOf]);
  const labelsOf = (cells: CellMap) => {
    const labels = leaderLabels(cells, notes);
    for (const cell of labels.keys()) {
      if (isMoc(cell)) labels.set(cell, mocCells.mocs.get(cell)!.label || labels.get(cell)!);
      else if (groups.source === 'folder') labels.set(cell, folderLabel(cell));
    }
    return labels;
  };
  const firstLabels = labelsOf(cellOf);
  const firstSizes = cellSizes(cellOf);
  let absorbed = new Map<string, string[]>();
  const merge = (merges: CellMerges) => {
    const earlier = absorbed;
    absorbed = new Map([...earlier].filter(([cell]) => !merges.has(cell)));
    for (const [from, to] of merges) {
      absorbed.set(to, [...(absorbed.get(to) ?? []), from, ...(earlier.get(from) ?? [])]);
    }
    cellOf = new Map([...cellOf].map(([id, cell]) => [id, merges.get(cell) ?? cell]));
  };
  if (groups.source === 'folder') merge(foldSmallFolderClusters(cellOf));
  else {
    merge(absorbSmallClusters(cellOf, edges, isMoc));
    merge(mergeEquivalentClusters(cellOf, labelsOf(cellOf), isMoc));
  }

  yield;
  const cellLabels = labelsOf(cellOf);
  const noteOf = new Map(notes.map((note) => [note.id, note]));
  const members = Map.groupBy([...cellOf.keys()].sort(), (id) => cellOf.get(id)!);
  members.delete(DUST_KEY);
  const domains = [...members].map(([key, ids]): DomainRecord => {
    const label = cellLabels.get(key) ?? key;
    const source: DomainSource = isMoc(key) ? 'moc' : groups.source;
    const mostLinked = ids.reduce((best, id) =>
      noteOf.get(id)!.connections > noteOf.get(best)!.connections ? id : best,
    );
    const parts = (absorbed.get(key) ?? []).map((cell) => ({
      label: firstLabels.get(cell) ?? cell,
      count: firstSizes.get(cell)!,
    }));
    parts.sort((a, b) => b.count - a.count || (a.label < b.label ? -1 : 1));
    const hubId = mocCells.mocs.get(key)?.id ?? mostLinked;
    const why = { theme: label, hubId, noteCount: ids.length, absorbed: parts, source };
    return { key, label, ids, source, why };
  });
  domains.sort((a, b) => b.ids.length - a.ids.length || (a.key < b.key ? -1 : 1));
  const infraExcluded = graph.notes.flatMap(({ id }) => (keptIds.has(id) ? [] : [id])).sort();
  return { domains, notes, edges, cellOf, cellLabels, aliasOf, infraExcluded };
}

/** By folder where the vault has at least two of some size, else by links. */
function groupNotes(
  notes: readonly DomainNote[],
  edges: readonly WeightedLink[],
  archetype: Archetype,
): { cellOf: Map<string, string>; source: 'folder' | 'cluster' } {
  if (archetype !== 'flow') {
    const keys = folderKeys(notes.map(({ id }) => id));
    const folders = new Set(keys.values());
    folders.delete(null);
    folders.delete(ROOT_CLUSTER);
    if (folders.size >= 2) {
      const cellOf = new Map([...keys].map(([id, key]) => [id, key ?? DUST_KEY]));
      return { cellOf, source: 'folder' };
    }
  }
  return { cellOf: labelPropagationClusters(notes, edges), source: 'cluster' };
}

function folderLabel(key: string): string {
  return key === ROOT_CLUSTER ? '/' : stripNamePrefix(baseName(key));
}

/** Each group named after its best linked note. */
function leaderLabels(cellOf: CellMap, notes: readonly DomainNote[]): Map<string, string> {
  const leaders = new Map<string, DomainNote>();
  for (const note of notes) {
    const cell = cellOf.get(note.id)!;
    const leader = leaders.get(cell);
    const lead = leader ? note.connections - leader.connections : 1;
    if (lead > 0 || (lead === 0 && note.id < leader!.id)) leaders.set(cell, note);
  }
  return new Map(
    [...leaders].map(([cell, { id, title }]) => [
      cell,
      stripNamePrefix(title || noteBaseName(id)) || cell,
    ]),
  );
}
