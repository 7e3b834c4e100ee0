// How the robot walks: four legs carry it while the other four step.

import { LEG_GROUPS, LEGS, type LegGroup, type LegId } from './body-plan.ts';
import { type LegStep, type RobotState, restOf, rootOf } from './body-state.ts';
import { between, clamp, distance, lengthOf, mix, type Point, plus, towards } from './points.ts';

/** Where a foot is set instead of where it was planned, and what happens once it stands there. */
export type StepSnap = (planned: Point) => { point: Point; onLanded(): void } | undefined;

/** How far a foot may be from its place, in L. */
const TRIGGER = { moving: 0.9, standing: 0.3 };
const LEAST_STEP = 0.05;
const STEP_SECONDS = { atRest: 0.11, atSpeed: 0.045 };
/** In L a second: steps get no quicker beyond. */
const TOP_SPEED = 32;
/** Feet are set ahead of a body that moves on. */
const OVERSHOOT = 1.5;
export const COMFORTABLE_REACH = 0.9;

export function walkLegs(robot: RobotState, seconds: number, snap?: StepSnap): void {
  for (const id of LEGS) advanceStep(robot, id, seconds);
  const { L } = robot.spec;
  const trigger = L * (lengthOf(robot.velocity) > 0 ? TRIGGER.moving : TRIGGER.standing);
  const needs = (id: LegId, least: number) =>
    !robot.limbs[id].step && stepNeed(robot, id, trigger) > least;
  const group = chooseStepGroup(robot, needs, trigger);
  if (!group) return;
  robot.lastGroup = group;
  for (const id of LEG_GROUPS[group]) {
    if (needs(id, LEAST_STEP * L)) robot.limbs[id].step = planStep(robot, id, snap);
  }
}

function advanceStep({ limbs }: RobotState, id: LegId, seconds: number): void {
  const leg = limbs[id];
  const { step } = leg;
  if (!step) return;
  step.elapsed += seconds;
  const done = Math.min(1, step.elapsed / step.duration);
  leg.tip = between(step.from, step.to, done * done * (3 - 2 * done));
  leg.lift = Math.sin(Math.PI * done);
  if (done < 1) return;
  Object.assign(leg, { step: undefined, lift: 0 });
  step.onLanded?.();
}

/** How far the foot is from its place; more than `trigger` when the leg is nearly stretched. */
function stepNeed(robot: RobotState, id: LegId, trigger: number): number {
  const { tip, target } = robot.limbs[id];
  if (target) return 0;
  const need = distance(tip, restOf(robot, id));
  const most = COMFORTABLE_REACH * robot.spec.limbs[id].length;
  return distance(tip, rootOf(robot, id)) >= most ? Math.max(need, trigger * 1.01) : need;
}

/** The two groups take turns, and never step at the same time. */
function chooseStepGroup(
  { limbs, lastGroup, spec }: RobotState,
  needs: (id: LegId, least: number) => boolean,
  trigger: number,
): LegGroup | undefined {
  const isStepping = (group: LegGroup) => LEG_GROUPS[group].some((id) => limbs[id].step);
  const wants = (group: LegGroup, least: number) =>
    LEG_GROUPS[group].some((id) => needs(id, least));
  const groups = (['A', 'B'] as const).filter(
    (group) => !isStepping(otherGroup(group)) && wants(group, trigger),
  );
  const [only] = groups;
  if (!only) return undefined;
  if (groups.length === 2) return lastGroup ? otherGroup(lastGroup) : 'A';
  const other = otherGroup(only);
  const yields = only === lastGroup && !isStepping(only) && wants(other, LEAST_STEP * spec.L);
  return yields ? other : only;
}

function otherGroup(group: LegGroup): LegGroup {
  return group === 'A' ? 'B' : 'A';
}

function planStep(robot: RobotState, id: LegId, snap?: StepSnap): LegStep {
  const { velocity, spec } = robot;
  const pace = clamp(lengthOf(velocity) / (TOP_SPEED * spec.L), 0, 1);
  const duration = mix(STEP_SECONDS.atRest, STEP_SECONDS.atSpeed, pace);
  const root = plus(rootOf(robot, id), velocity, duration);
  const wanted = plus(restOf(robot, id), velocity, duration * OVERSHOOT);
  const planned = towards(root, wanted, COMFORTABLE_REACH * spec.limbs[id].length);
  const { point = planned, onLanded } = snap?.(planned) ?? {};
  return { from: robot.limbs[id].tip, to: point, elapsed: 0, duration, onLanded };
}
