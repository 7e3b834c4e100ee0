// The vault as a graph: what the main process builds, pages draw and published sites carry.

import type { NodeIconSpec } from './note-icon.ts';

/** By `layer_index`. */
export const LAYER_NAMES = ['Resources', 'Technical', 'Concepts', 'Ideas'] as const;

export interface GraphNode {
  /** The note's path in the vault, as on disk. */
  id: string;
  title: string;
  /** Distinct other notes joined to this one, whichever of the two holds the link. */
  connections: number;
  tags: string[];
  /** One text for each top-level header key, its values joined by ", ". */
  frontmatter: Record<string, string>;
  /** In the order of their first link in the text. */
  outgoing_links: string[];
  incoming_links: string[];
  outgoing: number;
  backlinks: number;
  /** 0 to 3, from the number before the name of the top folder. */
  layer_index: number;
  /** Seconds since the epoch; 0 when unknown. */
  mtime: number;
  /** What `resolveNodeIcon` finds, where somebody has looked already. */
  icon?: NodeIconSpec | null;
}

/** One edge for each pair of linked notes, in the direction in which the pair was first found. */
export interface GraphEdge {
  source: string;
  target: string;
}

export interface GraphData {
  nodes: GraphNode[];
  /** Those of a large vault may be made only as they are read. */
  edges: Iterable<GraphEdge>;
  /** The same for graphs that differ in nothing but headers and times; may be unknown. */
  shape?: string | undefined;
}

/** With all its edges in a list. */
export interface ConnectedGraph extends GraphData {
  edges: GraphEdge[];
}

/** Notes read so far and notes found. */
export interface GraphBuildProgress {
  done: number;
  total: number;
}
