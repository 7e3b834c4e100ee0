// How the robot is built: eight legs around a body, and two long arms in front.

import { type Point, plus, scaled } from './points.ts';

/** The legs of a side from front to back; G is its left, D its right. */
export const LEGS = ['G1', 'G2', 'G3', 'G4', 'D1', 'D2', 'D3', 'D4'] as const;
export const ARMS = ['BG', 'BD'] as const;
export const LIMBS = [...LEGS, ...ARMS] as const;
export type LegId = (typeof LEGS)[number];
export type ArmId = (typeof ARMS)[number];
export type LimbId = (typeof LIMBS)[number];

/** The legs that step together. */
export const LEG_GROUPS = {
  A: ['G1', 'D2', 'G3', 'D4'],
  B: ['D1', 'G2', 'D3', 'G4'],
} as const satisfies Record<string, readonly LegId[]>;
export type LegGroup = keyof typeof LEG_GROUPS;

/** Points are of the robot's own frame: x straight ahead, y to its right. */
export interface LimbSpec {
  /** -1 on the left. */
  side: -1 | 1;
  root: Point;
  /** Where the tip is when the limb has nothing to do. */
  rest: Point;
  femur: number;
  tibia: number;
  length: number;
}

export interface RobotSpec {
  /** The unit of all its lengths, in pixels. */
  L: number;
  stroke: number;
  jointRadius: number;
  body: {
    trunk: { length: number; width: number; x: number };
    head: { radius: number; x: number };
    sensor: { radius: number; x: number };
  };
  limbs: Readonly<Record<LimbId, LimbSpec>>;
}

const LEG_ROOTS = [0.55, 0.18, -0.2, -0.58];
/** Away from straight ahead, in degrees. */
const LEG_ANGLES = [35, 70, 110, 145];

export function robotSpec(L: number): RobotSpec {
  return {
    L,
    stroke: (0.9 * L) / 11,
    jointRadius: 0.09 * L,
    body: {
      trunk: { length: 1.2 * L, width: 0.7 * L, x: -0.35 * L },
      head: { radius: 0.5 * L, x: 0.45 * L },
      sensor: { radius: 0.12 * L, x: 0.9 * L },
    },
    limbs: Object.fromEntries(LIMBS.map((id) => [id, limbSpec(id, L)])) as RobotSpec['limbs'],
  };
}

function limbSpec(id: LimbId, L: number): LimbSpec {
  const side = id === 'BG' || id.startsWith('G') ? -1 : 1;
  if (isArm(id)) {
    const root = { x: 0.78, y: side * 0.2 };
    return limb(side, root, plus(root, { x: 0.5, y: 0 }), [1.9, 2.3], L);
  }
  const place = Number(id[1]) - 1;
  const angle = (LEG_ANGLES[place]! * Math.PI) / 180;
  const root = { x: LEG_ROOTS[place]!, y: side * 0.33 };
  const out = { x: Math.cos(angle), y: side * Math.sin(angle) };
  return limb(side, root, plus(root, out, 1.6), [1, 1.2], L);
}

function limb(
  side: -1 | 1,
  root: Point,
  rest: Point,
  [femur, tibia]: readonly [number, number],
  L: number,
): LimbSpec {
  return {
    side,
    root: scaled(root, L),
    rest: scaled(rest, L),
    femur: femur * L,
    tibia: tibia * L,
    length: (femur + tibia) * L,
  };
}

export function isArm(id: LimbId): id is ArmId {
  return id === 'BG' || id === 'BD';
}
