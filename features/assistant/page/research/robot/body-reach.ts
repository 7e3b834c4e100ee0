// Which limb gets to a point, and where the body has to stand for it.

import { COMFORTABLE_REACH } from './body-gait.ts';
import { ARMS, LEGS, type LimbId } from './body-plan.ts';
import { type RobotState, rootOf } from './body-state.ts';
import { distance, minus, type Point, plus, scaled, turned } from './points.ts';

export interface ReachOptions {
  /** Taps with its front feet before it uses its arms. */
  withFrontLegs?: boolean;
  /** The limb stays there for a while. */
  isHeld?: boolean;
}

const HELD_REACH = 0.85;

/** The nearest limb that gets to `point` from here, or else the nearest of those preferred. */
export function chooseLimb(
  robot: RobotState,
  point: Point,
  { withFrontLegs = false, isHeld = false }: ReachOptions = {},
): { limb: LimbId; isCapable: boolean } {
  const groups: readonly (readonly LimbId[])[] = withFrontLegs
    ? [['G1', 'D1'], ARMS, LEGS.filter((id) => !id.endsWith('1'))]
    : [ARMS, LEGS];
  const share = isHeld ? HELD_REACH : COMFORTABLE_REACH;
  for (const group of groups) {
    const limb = nearestLimb(
      robot,
      group.filter((id) => canReach(robot, id, point, share)),
      point,
    );
    if (limb) return { limb, isCapable: true };
  }
  return { limb: nearestLimb(robot, groups[0]!, point)!, isCapable: false };
}

export function canReach(
  robot: RobotState,
  id: LimbId,
  point: Point,
  share = COMFORTABLE_REACH,
): boolean {
  return distance(rootOf(robot, id), point) <= share * robot.spec.limbs[id].length;
}

/** A little behind the point and below it, so that the body does not cover what it works on. */
export function comfortableBodyFor(robot: RobotState, point: Point, id: LimbId): Point {
  const { length } = robot.spec.limbs[id];
  const far = distance(robot.pos, point);
  const way =
    far > 0 ? scaled(minus(point, robot.pos), 1 / far) : turned({ x: 1, y: 0 }, robot.heading);
  return plus(plus(point, way, -0.35 * length), { x: 0, y: 0.55 * length });
}

function nearestLimb(robot: RobotState, ids: readonly LimbId[], point: Point): LimbId | undefined {
  const away = (id: LimbId) => distance(rootOf(robot, id), point);
  return ids.toSorted((a, b) => away(a) - away(b))[0];
}
