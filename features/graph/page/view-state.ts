// What people do in the universe, and how far its changes have come: one record of each for a page,
// written in place by all parts of the scene.

import { Vector3 } from 'three';

export type LayoutMode = 'structured' | 'force';

/** How near the camera is to what it looks at. */
export type ZoomZone = 'FAR' | 'MID' | 'CLOSE';

export interface GraphViewState {
  selectedId: string | null;
  hoverId: string | null;
  /** Notes picked together, with Shift. */
  synthSelected: Set<string>;
  onSynthSelChange?: () => void;

  /** The camera flies from one place to another; `focusT` runs from 0 to 1. */
  focusing: boolean;
  focusFrom: Vector3;
  focusToPos: Vector3;
  focusToTarget: Vector3;
  focusT: number;

  /** One for each link drawn for the selection. */
  edgeObjects: SelectionLink[];
  zoomZone: ZoomZone;
  labelFactor: number;
  layoutMode: LayoutMode;
  /** 0 where the forces put the notes, 1 in the planetary layout. */
  layoutT: number;
  showAllLinks: boolean;
  heatmapMode: boolean;
  heatPulse: number;
  /** 0 for all time. */
  timeFilterDays: number;

  /** Asks the scene to bring every note back to its place. */
  _pendingHomeReturn?: boolean;
  /** Asks the scene to ease the notes toward their targets. */
  _lerpDirty?: boolean;

  // From the settings; 1 when not set.
  beaconIntensity?: number;
  edgeOpacityMul?: number;
}

export interface SelectionLink {
  userData: { src: string; dst: string };
}

export interface GraphViewMutable {
  /** 0 in the universe, 1 in the heat terrain, on the way to `terrTarget`. */
  terrT: number;
  terrTarget: 0 | 1;
  /** The user locked the camera: nothing selects, clears or flies. */
  isInteractionLocked: boolean;
}

export function createGraphViewState(): GraphViewState {
  return {
    selectedId: null,
    hoverId: null,
    synthSelected: new Set(),
    focusing: false,
    focusFrom: new Vector3(),
    focusToPos: new Vector3(),
    focusToTarget: new Vector3(),
    focusT: 0,
    edgeObjects: [],
    zoomZone: 'MID',
    labelFactor: 0,
    layoutMode: 'structured',
    layoutT: 0,
    showAllLinks: false,
    heatmapMode: false,
    heatPulse: 0,
    timeFilterDays: 0,
  };
}

export function createGraphViewMutable(): GraphViewMutable {
  return {
    terrT: 0,
    terrTarget: 0,
    isInteractionLocked: false,
  };
}
