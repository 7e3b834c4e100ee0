// Where the robot is and what each limb is at, and how its limbs bend.

import { type LegGroup, LIMBS, type LimbId, type RobotSpec } from './body-plan.ts';
import { clamp, distance, minus, type Point, plus, scaled, turned } from './points.ts';

export interface LegStep {
  from: Point;
  to: Point;
  elapsed: number;
  duration: number;
  onLanded?: (() => void) | undefined;
}

export interface LimbState {
  tip: Point;
  /** Without one a leg stands or steps, an arm is folded. */
  target?: Point | undefined;
  /** Where the tip set off towards its target. */
  setOff?: Point | undefined;
  step?: LegStep | undefined;
  /** From 0 on the ground to 1. */
  lift: number;
  /** A folded arm goes along with the body. */
  isFolded: boolean;
}

export interface Jump {
  from: Point;
  to: Point;
  seconds: number;
}

export interface RobotState {
  spec: RobotSpec;
  pos: Point;
  /** In radians; 0 looks to the right. */
  heading: number;
  /** Pixels a second. */
  velocity: Point;
  phase: 'ground' | 'crouch' | 'flight' | 'land';
  /** Seconds since the phase began. */
  phaseSeconds: number;
  jump?: Jump | undefined;
  /** Height of a jump, from 0 to 1. */
  z: number;
  /** How bright the sensor shines, from 0 to 1. */
  sensor: number;
  bodyTarget?: Point | undefined;
  /** In L a second. */
  speedCap: number;
  limbs: Record<LimbId, LimbState>;
  lastGroup?: LegGroup | undefined;
}

export function newRobotState(spec: RobotSpec, pos: Point, heading: number): RobotState {
  const place = { spec, pos, heading };
  const limbs = LIMBS.map((id) => [id, { tip: restOf(place, id), lift: 0, isFolded: true }]);
  return {
    ...place,
    velocity: { x: 0, y: 0 },
    phase: 'ground',
    phaseSeconds: 0,
    z: 0,
    sensor: 0,
    speedCap: Infinity,
    limbs: Object.fromEntries(limbs) as RobotState['limbs'],
  };
}

type Placed = Pick<RobotState, 'spec' | 'pos' | 'heading'>;

export function rootOf({ spec, pos, heading }: Placed, id: LimbId): Point {
  return plus(pos, turned(spec.limbs[id].root, heading));
}

export function restOf({ spec, pos, heading }: Placed, id: LimbId): Point {
  return plus(pos, turned(spec.limbs[id].rest, heading));
}

export interface LimbPose {
  root: Point;
  knee: Point;
  tip: Point;
}

/** Knees bend outwards. A point out of reach is only pointed at. */
export function solveLimbPose(robot: RobotState, id: LimbId): LimbPose {
  const { side, femur, tibia, length } = robot.spec.limbs[id];
  const root = rootOf(robot, id);
  const { tip } = robot.limbs[id];
  const far = distance(root, tip);
  const way =
    far > 0 ? scaled(minus(tip, root), 1 / far) : turned({ x: 0, y: side }, robot.heading);
  const reach = clamp(far, Math.abs(femur - tibia), length);
  const cos = clamp((femur ** 2 + reach ** 2 - tibia ** 2) / (2 * femur * reach), -1, 1);
  const bend = turned(way, side * Math.acos(cos));
  return { root, knee: plus(root, bend, femur), tip: plus(root, way, reach) };
}
