// Brings what the free layout finds to the notes.

import type { GraphData } from '../../common/types.ts';
import type { NodePlaces } from '../types.ts';
import { startForceLayout } from './client.ts';

export interface ForceFollower {
  data: GraphData;
  meshes: ReadonlyMap<string, { readonly userData: NodePlaces }>;
  /** The blend between this layout (0) and the planetary one (1). */
  layoutT(): number;
  /** Asks the frame loop to bring every note to its place. */
  requestHomeReturn(): void;
}

/** Lays the graph out as it is now; returns what stops it. */
export function followForceLayout({
  data,
  meshes,
  layoutT,
  requestHomeReturn,
}: ForceFollower): () => void {
  return startForceLayout(data, (ids, positions) => {
    const blend = layoutT();
    ids.forEach((id, i) => {
      const places = meshes.get(id)?.userData;
      if (!places) return; // gone meanwhile
      const { forceHome, structuredHome, home } = places;
      forceHome.fromArray(positions, i * 3);
      home.lerpVectors(forceHome, structuredHome, blend);
    });
    if (blend < 1) requestHomeReturn();
  });
}
