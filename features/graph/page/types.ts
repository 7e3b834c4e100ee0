// What the parts of the 3D view share about notes and their places.

import type { Vector3 } from 'three';
import type { GraphNode } from '../common/types.ts';
import type { Vec3 } from './layout/geometry.ts';
import type { AnchorRecord, ArmillaryLayout, PlanetaryRole } from './layout/shells.ts';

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
  plnRole?: PlanetaryRole;
}

/** The planetary layout: regions around the core and the notes in them. */
export interface UniverseLayout {
  /** Every note, in the order of `homes` (three numbers each) and `tiers`. */
  readonly ids: readonly string[];
  readonly homes: Float32Array;
  /** Sizes from 1 to 3; 0 for a note without one. */
  readonly tiers: Uint8Array;
  readonly anchors: readonly AnchorRecord[];
  /** The region of each note that has one, its hub included. */
  readonly anchorOf: ReadonlyMap<string, AnchorRecord>;
  /** The note around which all turns, if it exists. */
  readonly center: { readonly id: string; readonly reason: string };
  readonly diagnostics: ArmillaryLayout['diagnostics'];
  /** The ring outside everything and the notes on it. */
  readonly belt: {
    readonly ids: readonly string[];
    readonly radius: number;
    /** Of the ring of infrastructure; null when there is none. */
    readonly infraRadius: number | null;
    readonly normal: Vec3;
  } | null;
}
