// The robot's body: told where to go and what to touch, it works out every step by itself.

import { type StepSnap, walkLegs } from './body-gait.ts';
import { aimLimb, moveLimbs, shiftLimb } from './body-limbs.ts';
import { isJumpAway, moveBody, startJump } from './body-moves.ts';
import { isArm, LIMBS, type LimbId, robotSpec } from './body-plan.ts';
import { canReach, chooseLimb, comfortableBodyFor, type ReachOptions } from './body-reach.ts';
import { newRobotState, type RobotState, restOf, solveLimbPose } from './body-state.ts';
import { distance, minus, type Point, plus } from './points.ts';

export interface RobotPlace {
  /** The unit of all its lengths, in pixels. */
  L: number;
  pos: Point;
  /** In radians; 0, the default, looks to the right. */
  heading?: number;
}

export interface WalkOptions {
  /** In L a second. */
  speed?: number;
  /** A long way may be taken in one jump. */
  allowJump?: boolean;
}

export type RobotSim = ReturnType<typeof createRobotSim>;

const SUB_STEP_SECONDS = 0.01;
const PULSE_SECONDS = 0.4;
/** In L. */
const SETTLED = 0.05;

export function createRobotSim({ L, pos, heading = 0 }: RobotPlace) {
  const robot = newRobotState(robotSpec(L), pos, heading);
  let stepSnap: StepSnap | undefined;

  function setBodyTarget(
    target: Point | undefined,
    { speed = Infinity, allowJump = false }: WalkOptions = {},
  ): void {
    Object.assign(robot, { bodyTarget: target, speedCap: speed });
    const jumps = allowJump && robot.phase === 'ground' && target && isJumpAway(robot, target);
    if (jumps) startJump(robot, target);
  }

  function setLimbTarget(id: LimbId, target?: Point): void {
    aimLimb(robot, id, target);
  }

  return {
    state: robot as Readonly<RobotState>,
    step(seconds: number): void {
      if (!(seconds > 0 && seconds < Infinity)) return;
      const parts = Math.ceil(seconds / SUB_STEP_SECONDS);
      for (let part = 0; part < parts; part++) advance(robot, seconds / parts, stepSnap);
    },
    setBodyTarget,
    setLimbTarget,
    /** Sends the best placed limb there, and the body too when that is too far. */
    reach(point: Point, options?: ReachOptions): LimbId {
      const { limb, isCapable } = chooseLimb(robot, point, options);
      if (!isCapable) setBodyTarget(comfortableBodyFor(robot, point, limb));
      setLimbTarget(limb, point);
      return limb;
    },
    canReach: (id: LimbId, point: Point) => canReach(robot, id, point),
    /** Feet may be set on something; without an argument they no longer are. */
    setStepSnap(snap?: StepSnap): void {
      stepSnap = snap;
    },
    /** Lets go of everything, and stands. */
    fold(): void {
      for (const id of LIMBS) setLimbTarget(id);
      setBodyTarget(undefined);
    },
    /** Has the sensor light up. */
    pulse(strength = 1): void {
      robot.sensor = Math.min(1, Math.max(robot.sensor, strength));
    },
    isSettled: () => robot.phase === 'ground' && !robot.bodyTarget && LIMBS.every(isAtRest),
    poseOf: (id: LimbId) => solveLimbPose(robot, id),
    resize(L: number): void {
      const scale = L / robot.spec.L;
      const rescaled = (point: Point) => plus(robot.pos, minus(point, robot.pos), scale);
      robot.spec = robotSpec(L);
      for (const id of LIMBS) shiftLimb(robot, id, rescaled);
    },
    /** Takes limbs along with the ground that they stand on. */
    shiftLimbs(by: Point, isTaken: (tip: Point) => boolean): void {
      for (const id of LIMBS) {
        if (isTaken(robot.limbs[id].tip)) shiftLimb(robot, id, (point) => plus(point, by));
      }
    },
  };

  function isAtRest(id: LimbId): boolean {
    const { tip, target, step, lift } = robot.limbs[id];
    if (step || lift > 0) return false;
    const place = target ?? (isArm(id) ? restOf(robot, id) : tip);
    return distance(tip, place) <= SETTLED * robot.spec.L;
  }
}

function advance(robot: RobotState, seconds: number, snap: StepSnap | undefined): void {
  moveBody(robot, seconds);
  if (robot.phase === 'ground') walkLegs(robot, seconds, snap);
  moveLimbs(robot, seconds);
  robot.sensor = Math.max(0, robot.sensor - seconds / PULSE_SECONDS);
}
