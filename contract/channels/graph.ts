// The channels over the vault's graph.

import type { GraphBuildProgress, GraphData } from '#features/graph/common/types.ts';

/** Asked for by pages that unpack it themselves: it crosses several times faster. */
export interface PackedGraph {
  /** Tells this graph from others; up to a hyphen it is the graph's `shape`. */
  revision: string;
  /** See `openGraph`; null when the page has this very graph already. */
  packed: Uint8Array | null;
}

export interface GraphChannels {
  /** The graph of the last complete build, or null. */
  'graph:readCache': (form?: 'packed') => GraphData | PackedGraph | null;
  /**
   * Reads the vault; rejects when the vault itself cannot be read. With `known`, the revision that
   * the page has (null for none), it answers packed.
   */
  'graph:buildLive': (options?: { known: string | null }) => GraphData | PackedGraph;
}

export interface GraphEvents {
  'graph:buildProgress': GraphBuildProgress;
}
