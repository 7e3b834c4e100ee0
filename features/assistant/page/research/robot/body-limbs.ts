// How limbs reach for things, and fold or hang when there is nothing to reach for.

import { ARMS, isArm, LEGS, LIMBS, type LimbId } from './body-plan.ts';
import { type RobotState, restOf, rootOf } from './body-state.ts';
import { distance, lengthOf, minus, type Point, plus, scaled, towards } from './points.ts';

/** In L a second. */
const TRAVEL_SPEED = 40;
/** A limb is raised over its first half L, and lowered over its last. */
const RAMP = 0.5;
/** From the roots of the legs, in L. */
const STRETCHED = 2;

export function moveLimbs(robot: RobotState, seconds: number): void {
  for (const id of LIMBS) {
    const { target } = robot.limbs[id];
    if (target) travel(robot, id, target, seconds);
  }
  for (const id of ARMS) {
    const arm = robot.limbs[id];
    if (arm.target) continue;
    const rest = restOf(robot, id);
    if (!arm.isFolded) arm.isFolded = travel(robot, id, rest, seconds);
    if (arm.isFolded) arm.tip = rest;
  }
  if (robot.phase === 'flight') stretchLegs(robot);
}

/** Answers whether the tip is there. */
function travel({ limbs, spec: { L } }: RobotState, id: LimbId, to: Point, seconds: number) {
  const limb = limbs[id];
  const setOff = (limb.setOff ??= limb.tip);
  limb.step = undefined;
  limb.tip = towards(limb.tip, to, TRAVEL_SPEED * L * seconds);
  const isThere = limb.tip === to;
  const nearest = Math.min(distance(setOff, limb.tip), distance(limb.tip, to));
  limb.lift = isThere ? 0 : Math.min(1, nearest / (RAMP * L));
  return isThere;
}

function stretchLegs(robot: RobotState): void {
  for (const id of LEGS) {
    const leg = robot.limbs[id];
    if (leg.target) continue;
    const root = rootOf(robot, id);
    const out = minus(restOf(robot, id), root);
    const reach = (STRETCHED * robot.spec.L) / lengthOf(out);
    Object.assign(leg, { step: undefined, lift: 1, tip: plus(root, scaled(out, reach)) });
  }
}

/** Puts the feet on the ground, each at its place. */
export function plantLegs(robot: RobotState): void {
  for (const id of LEGS) {
    const leg = robot.limbs[id];
    if (!leg.target) Object.assign(leg, { step: undefined, lift: 0, tip: restOf(robot, id) });
  }
}

/** Without a target an arm folds, and a leg stands where it is. */
export function aimLimb({ limbs }: RobotState, id: LimbId, target: Point | undefined): void {
  const limb = limbs[id];
  Object.assign(limb, { target, setOff: undefined, step: undefined });
  if (target) limb.isFolded = false;
  else if (!isArm(id)) limb.lift = 0;
}

/** Moves the tip and all that it is on its way to. */
export function shiftLimb({ limbs }: RobotState, id: LimbId, shift: (point: Point) => Point): void {
  const limb = limbs[id];
  const { step } = limb;
  limb.tip = shift(limb.tip);
  limb.target &&= shift(limb.target);
  limb.setOff &&= shift(limb.setOff);
  if (step) Object.assign(step, { from: shift(step.from), to: shift(step.to) });
}
