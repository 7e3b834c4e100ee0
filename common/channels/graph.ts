// The channels over the vault's graph.

import type { GraphBuildProgress, GraphData } from '../graph/types.ts';

export interface GraphChannels {
  /** The graph of the last complete build, or null. */
  'graph:readCache': () => GraphData | null;
  /** Reads the vault; rejects when the vault itself cannot be read. */
  'graph:buildLive': () => GraphData;
}

export interface GraphEvents {
  'graph:buildProgress': GraphBuildProgress;
}
