// A note in the scene: its place, size, colour and light. A plain record that others may write to;
// all notes are drawn at once from copies of what stands here.

import { Vector3 } from 'three';
import type { GraphNode } from '../../common/types.ts';
import type { Vec3 } from '../layout/geometry.ts';
import type { NodeMesh, NodePlaces } from '../types.ts';

/** The way of a note that circles around the chosen one. */
export interface Orbit {
  center: Vector3;
  /** Two directions across each other, in the plane of the circle. */
  u: Vector3;
  v: Vector3;
  radius: number;
  angle: number;
  speed: number;
  dir: 1 | -1;
  /** 0 at home, 1 on the circle. */
  blend: number;
}

export interface NoteData extends NodePlaces {
  readonly id: string;
  node: GraphNode;
  /** 24 bits. */
  baseColor: number;
  baseSize: number;
  baseEmissive: number;
  isHub: boolean;
  /** The scene eases the note toward these. */
  targetOpacity: number;
  targetEmissive: number;
  targetScale: number;
  orbit: Orbit | null;
  /** Its height in the heat terrain. */
  terrainY: number;
  /** 1 to 3, from its links in its domain; the size before is kept. */
  sizeTier: number | undefined;
  untieredSize: number | undefined;
  /** What the last filter asked for; hidden folders come on top of it. */
  wantVisible?: boolean;
  _synthHighlight?: boolean;
  [more: string]: unknown;
}

export const BASE_EMISSIVE = 0.42;
export const HUB_EMISSIVE = 0.714;

export class NoteNode implements NodeMesh {
  readonly position: Vector3;
  /** Its size as it is drawn. */
  scale: number;
  /** The colour in 24 bits. */
  readonly material: { color: number; opacity: number; emissiveIntensity: number };
  visible = true;
  readonly userData: NoteData;

  constructor(node: GraphNode, [x, y, z]: Vec3, size: number, color: number) {
    this.position = new Vector3(x, y, z);
    this.scale = size;
    this.material = { color, opacity: 0.92, emissiveIntensity: BASE_EMISSIVE };
    this.userData = {
      id: node.id,
      node,
      home: new Vector3(x, y, z),
      forceHome: new Vector3(x, y, z),
      structuredHome: new Vector3(),
      baseColor: color,
      baseSize: size,
      baseEmissive: BASE_EMISSIVE,
      isHub: false,
      targetOpacity: 1,
      targetEmissive: BASE_EMISSIVE,
      targetScale: size,
      orbit: null,
      terrainY: 0,
      // Known from the beginning: what comes later takes each note more room.
      plnRole: undefined,
      sizeTier: undefined,
      untieredSize: undefined,
    };
  }

  /** Its colour from now on, in place of the one before. */
  setColor(color: number): void {
    this.userData.baseColor = color;
    this.material.color = color;
  }
}
