// How the body gets somewhere: on foot, or over a long way in one jump.

import { plantLegs } from './body-limbs.ts';
import { LEGS } from './body-plan.ts';
import type { RobotState } from './body-state.ts';
import {
  between,
  clamp,
  distance,
  minus,
  mix,
  ORIGIN,
  type Point,
  scaled,
  towards,
} from './points.ts';

/** In L a second, near its target and from `far` L on. */
const WALK = { near: 16, away: 32, far: 6 };
/** The last stretch takes at least this long. */
const ARRIVAL_SECONDS = 0.06;
/** In L. */
const ARRIVED = 0.02;
/** Radians a second. */
const TURN_RATE = 13;
/** In L and seconds. */
const JUMP = { from: 14, to: 40, shortest: 0.14, longest: 0.32 };
const CROUCH_SECONDS = 0.06;
const LANDING_SECONDS = 0.08;

/**
 * On the ground the body walks; a jump goes through crouch, flight and land, and then back to
 * ground. Crouch and land end by the clock, while fly ends the flight itself.
 */
export function moveBody(robot: RobotState, seconds: number): void {
  if (robot.phase === 'ground') {
    walk(robot, seconds);
    return;
  }
  robot.phaseSeconds += seconds;
  if (robot.phase === 'flight') fly(robot);
  else if (robot.phase === 'land' && robot.phaseSeconds >= LANDING_SECONDS) enter(robot, 'ground');
  else if (robot.phase === 'crouch' && robot.phaseSeconds >= CROUCH_SECONDS) enter(robot, 'flight');
}

function walk(robot: RobotState, seconds: number): void {
  const { spec, pos, bodyTarget, speedCap } = robot;
  robot.velocity = ORIGIN;
  if (!bodyTarget) return;
  const left = distance(pos, bodyTarget);
  // Close enough counts as there: pos becomes the target itself, so the body ends exactly on it.
  if (left <= ARRIVED * spec.L) {
    Object.assign(robot, { pos: bodyTarget, bodyTarget: undefined });
    return;
  }
  const pace = mix(WALK.near, WALK.away, clamp(left / spec.L / WALK.far, 0, 1));
  // The arrival limit takes over in about the last 1.1 L. With 0.5 L left, pace would be 17.3 L a
  // second, but 0.5 / 0.06 allows only 8.3.
  const speed = Math.min(spec.L * Math.min(pace, speedCap), left / ARRIVAL_SECONDS);
  robot.pos = towards(pos, bodyTarget, speed * seconds);
  robot.velocity = scaled(minus(robot.pos, pos), 1 / seconds);
  const { x, y } = minus(bodyTarget, pos);
  robot.heading = turnedTowards(robot.heading, Math.atan2(y, x), TURN_RATE * seconds);
}

/** The shortest way round. */
function turnedTowards(heading: number, wanted: number, most: number): number {
  const { PI } = Math;
  // The remainder is taken twice because % keeps the sign of a negative number. From heading 3 to
  // -3 this gives a turn of 0.28, not -6.
  const turn = ((((wanted - heading + PI) % (2 * PI)) + 2 * PI) % (2 * PI)) - PI;
  return heading + clamp(turn, -most, most);
}

export function isJumpAway({ spec, pos }: RobotState, target: Point): boolean {
  return distance(pos, target) > JUMP.from * spec.L;
}

export function startJump(robot: RobotState, to: Point): void {
  const { pos: from, spec, limbs } = robot;
  const share = (distance(from, to) / spec.L - JUMP.from) / (JUMP.to - JUMP.from);
  // A jump of 27 L is halfway between 14 and 40, and so takes 0.23 seconds.
  robot.jump = { from, to, seconds: mix(JUMP.shortest, JUMP.longest, clamp(share, 0, 1)) };
  robot.velocity = ORIGIN;
  enter(robot, 'crouch');
  for (const id of LEGS) {
    // walkLegs runs only in the ground phase, so a step under way would hang until after the jump.
    // It is dropped, and the foot stays where it is.
    if (!limbs[id].target) Object.assign(limbs[id], { step: undefined, lift: 0 });
  }
}

function fly(robot: RobotState): void {
  const { from, to, seconds } = robot.jump!;
  const done = Math.min(1, robot.phaseSeconds / seconds);
  robot.pos = between(from, to, 0.5 - 0.5 * Math.cos(Math.PI * done));
  robot.z = Math.sin(Math.PI * done);
  robot.velocity = scaled(minus(to, from), 1 / seconds);
  if (done < 1) return;
  Object.assign(robot, { pos: to, z: 0, velocity: ORIGIN, jump: undefined });
  // Compared by identity: a target given during the jump is another object, so it stays and is
  // walked to after the landing.
  if (robot.bodyTarget === to) robot.bodyTarget = undefined;
  enter(robot, 'land');
  // Comes after pos is set, because the places of the feet are worked out from it.
  plantLegs(robot);
}

function enter(robot: RobotState, phase: RobotState['phase']): void {
  Object.assign(robot, { phase, phaseSeconds: 0 });
}
