// The notes and their links, as the index knows them.

import { buildBacklinkMap, type NoteIndexManifest } from './model.ts';

export interface NoteGraph {
  nodes: readonly NoteGraphNode[];
  edges: readonly { source: string; target: string; weight?: number }[];
}

export interface NoteGraphNode {
  id: string;
  /** The note's path, where the id is none. */
  source_file?: string;
  label?: string;
}

const graphs = new WeakMap<NoteIndexManifest, NoteGraph>();

export function noteGraphOf(manifest: NoteIndexManifest): NoteGraph {
  let graph = graphs.get(manifest);
  if (!graph) {
    const edges = [...buildBacklinkMap(manifest)].flatMap(([target, sources]) =>
      sources.map((source) => ({ source, target })),
    );
    graph = { nodes: Object.keys(manifest.entries).map((id) => ({ id })), edges };
    graphs.set(manifest, graph);
  }
  return graph;
}
