// The ways of looking at the library: which sources, by whom, as a graph or as a gallery.

import { recordOf } from '#base/common/records.ts';
import {
  type CorpusGraph,
  groupSourcesForGraph,
  type LibraryKind,
  type LibraryViewNode,
  type ViewGraph,
  viewOfSource,
} from './corpus-graph.ts';

export type LibraryMode = 'graph' | 'gallery';

export interface LibraryPreset {
  id: string;
  /** Defaults to all that the library shows. */
  kinds?: readonly LibraryKind[];
  mode: LibraryMode;
  /** One node for each author. */
  byAuthor?: true;
  /** Says how far each source has been read. */
  withStatus?: true;
}

/** What the library shows of all that are sources. */
export const LIBRARY_SOURCE_KINDS = ['book', 'article', 'lens'] as const satisfies LibraryKind[];

export const LIBRARY_PRESETS: readonly LibraryPreset[] = [
  { id: 'tout', mode: 'graph' },
  { id: 'livres', kinds: ['book'], mode: 'gallery' },
  { id: 'articles', kinds: ['article'], mode: 'gallery' },
  { id: 'auteurs', mode: 'gallery', byAuthor: true },
  { id: 'personas', kinds: ['lens'], mode: 'graph' },
  { id: 'lecteur', mode: 'gallery', withStatus: true },
];

export interface LibraryView {
  preset: LibraryPreset;
  mode: LibraryMode;
}

export function libraryView(stored: unknown): LibraryView {
  const { preset: id, mode } = recordOf(stored);
  const preset = LIBRARY_PRESETS.find((preset) => preset.id === id) ?? LIBRARY_PRESETS[0]!;
  return { preset, mode: mode === 'graph' || mode === 'gallery' ? mode : preset.mode };
}

export function filterGraph(
  { nodes, edges }: CorpusGraph,
  kinds: readonly LibraryKind[],
): CorpusGraph {
  const kept = nodes.filter(({ kind }) => kinds.includes(kind));
  const ids = new Set(kept.map(({ id }) => id));
  return { nodes: kept, edges: edges.filter(({ a, b }) => ids.has(a) && ids.has(b)) };
}

export function displayGraph(graph: CorpusGraph, { kinds, byAuthor }: LibraryPreset): ViewGraph {
  const shown = kinds ? filterGraph(graph, kinds) : graph;
  if (byAuthor) {
    const { nodes, edges } = groupSourcesForGraph(shown);
    return { nodes: nodes.toSorted(authorsByName), edges };
  }
  return { nodes: shown.nodes.map(viewOfSource), edges: shown.edges };
}

/** What has no author comes behind them. */
function authorsByName(one: LibraryViewNode, other: LibraryViewNode): number {
  const rankOf = ({ kind }: LibraryViewNode) => (kind === 'author' ? 0 : 1);
  return rankOf(one) - rankOf(other) || one.title.localeCompare(other.title);
}

/**
 * Of a large library, as many of each kind: those joined to most others, then the newest. `selected`
 * is there in any case.
 */
export function graphExtract(
  { nodes, edges }: ViewGraph,
  most: number,
  selected: string | null,
): ViewGraph {
  if (nodes.length <= most) return { nodes, edges };
  const joined = new Map<string, number>();
  for (const id of edges.flatMap(({ a, b }) => [a, b])) joined.set(id, (joined.get(id) ?? 0) + 1);
  const rankOf = ({ id }: LibraryViewNode) => (id === selected ? Infinity : (joined.get(id) ?? 0));
  const ranked = nodes.toSorted(
    (one, other) => rankOf(other) - rankOf(one) || (other.updatedAt ?? 0) - (one.updatedAt ?? 0),
  );
  const ofKinds = [...Map.groupBy(ranked, ({ kind }) => kind).values()];
  const inTurn = ranked.flatMap((_node, turn) => ofKinds.flatMap((own) => own[turn] ?? []));
  const ids = new Set(inTurn.slice(0, most).map(({ id }) => id));
  return {
    nodes: nodes.filter(({ id }) => ids.has(id)),
    edges: edges.filter(({ a, b }) => ids.has(a) && ids.has(b)),
  };
}

export interface SourceCounts {
  atoms: number;
  flashcards: number;
}

export type DigestStatus = 'empty' | 'read' | 'atomized';

export function digestStatus(counts: SourceCounts | undefined): DigestStatus {
  if (!counts || counts.atoms <= 0) return 'empty';
  return counts.flashcards > 0 ? 'atomized' : 'read';
}

export const LIBRARY_KIND_COLOURS: Readonly<Record<LibraryViewNode['kind'], string>> = {
  book: '#fb923c',
  article: '#34d399',
  project: '#E0496A',
  'mental-model': '#818cf8',
  lens: '#22d3ee',
  author: '#c084fc',
};

/** How many of each kind, in the order in which they come. */
export function kindCounts(
  nodes: readonly Pick<LibraryViewNode, 'kind'>[],
): [kind: LibraryViewNode['kind'], count: number][] {
  return Array.from(
    Map.groupBy(nodes, ({ kind }) => kind),
    ([kind, members]) => [kind, members.length],
  );
}

/** The share of sources that some tension is about, in percent. */
export function tensionShare({ nodes, edges }: CorpusGraph): number {
  const touched = edges.flatMap(({ kind, a, b }) => (kind === 'tension' ? [a, b] : []));
  return nodes.length === 0 ? 0 : Math.round((100 * new Set(touched).size) / nodes.length);
}
