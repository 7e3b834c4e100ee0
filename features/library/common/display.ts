// What the window of the library shows: all sources, the chosen way of looking at them, and the one that
// stands beside them.

import type { CorpusEdge, CorpusGraph, ViewGraph } from './corpus-graph.ts';
import {
  displayGraph,
  filterGraph,
  LIBRARY_PRESETS,
  LIBRARY_SOURCE_KINDS,
  type LibraryView,
} from './views.ts';

export interface LibraryDisplay {
  /** Empty until it was read. */
  graph: CorpusGraph;
  view: LibraryView;
  /** What `view` has of `graph`. */
  shown: ViewGraph;
  /** A source or an author. Not always one of `shown`: an author leads to each of their sources. */
  selected: string | null;
}

const NO_GRAPH: CorpusGraph = { nodes: [], edges: [] };

export function emptyDisplay(view: LibraryView): LibraryDisplay {
  return { graph: NO_GRAPH, view, shown: { nodes: [], edges: [] }, selected: null };
}

/** Null where nothing could be read. */
export function withGraph(display: LibraryDisplay, built: CorpusGraph | null): LibraryDisplay {
  const graph = filterGraph(built ?? NO_GRAPH, LIBRARY_SOURCE_KINDS);
  return { ...display, graph, shown: displayGraph(graph, display.view.preset) };
}

export function withView(display: LibraryDisplay, view: LibraryView): LibraryDisplay {
  return { ...display, view, shown: displayGraph(display.graph, view.preset) };
}

/** Where there is nothing to draw, the gallery says so. */
export function isGraphShown({ graph, view, shown }: LibraryDisplay): boolean {
  return view.mode === 'graph' && (shown.nodes.length > 0 || graph.nodes.length === 0);
}

/** The id of the one beside it; behind the last comes the first. */
export function nextPreset({ preset }: LibraryView, step: 1 | -1): string {
  const at = LIBRARY_PRESETS.indexOf(preset) + step + LIBRARY_PRESETS.length;
  return LIBRARY_PRESETS[at % LIBRARY_PRESETS.length]!.id;
}

export function tensionsOf({ edges }: Pick<ViewGraph, 'edges'>, id: string): CorpusEdge[] {
  return edges.filter(({ kind, a, b }) => kind === 'tension' && (a === id || b === id));
}

/** Where the notes of a source lie, or those of an author: several folders then. */
export function foldersOf({ nodes }: ViewGraph, id: string): string | string[] {
  const members = nodes.find((node) => node.id === id)?.members ?? [];
  return members.length > 1 ? members.map(({ path }) => path) : (members[0]?.path ?? id);
}
