// What the parts of the 3D view share about notes and their places.

import type { Vector3 } from 'three';
import type { GraphNode } from '../common/types.ts';
import type { PlanetaryRole } from './layout/universe-layout.ts';

/** A note in the scene. It is a plain record: one draw call shows them all. */
export interface NodeMesh {
  readonly position: Vector3;
  visible: boolean;
  readonly userData: NodePlaces & {
    readonly id: string;
    node: GraphNode;
  };
}

/** Where a note belongs. The layouts write here; the frame loop brings the note there. */
export interface NodePlaces {
  /** In the free layout. */
  readonly forceHome: Vector3;
  /** In the planetary layout. */
  readonly structuredHome: Vector3;
  /** Between the two, at the current blend. */
  readonly home: Vector3;
  plnRole?: PlanetaryRole | undefined;
}
