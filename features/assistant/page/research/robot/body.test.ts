/*
 * Runs the simulated robot through walking, jumping, reaching and folding, and checks where its
 * body and limbs end up. The tests give orders to a fresh robot and mostly let it run in steps of
 * a hundredth of a second until it is settled, some of them watching its state after each step.
 * That state is the live object of the simulation, so it has to be copied where an earlier value
 * is needed later.
 */
import { describe, expect, test } from 'vitest';
import { createRobotSim, type RobotPlace, type RobotSim } from './body.ts';
import { LEG_GROUPS, LIMBS } from './body-plan.ts';
import { distance, type Point } from './points.ts';

const L = 10;
const START = { x: 200, y: 200 };
const ahead = (units: number): Point => ({ x: START.x + units * L, y: START.y });

function robotAt(place: Partial<RobotPlace> = {}) {
  const robot = createRobotSim({ L, pos: START, ...place });
  return { ...robot, runUntilSettled: (watch?: () => void) => settle(robot, watch) };
}

/** Answers how long it took. */
function settle(robot: RobotSim, watch = () => {}): number {
  let seconds = 0;
  // Ten simulated seconds are the limit, so a robot that never settles cannot hang the test.
  for (; !robot.isSettled() && seconds < 10; seconds += 0.01) {
    robot.step(0.01);
    watch();
  }
  return seconds;
}

test('walks on four legs at a time, and its feet keep up', () => {
  const { state, setBodyTarget, runUntilSettled } = robotAt();
  const stepped = new Set<string>();
  setBodyTarget(ahead(12));
  runUntilSettled(() => {
    const stepping = (['A', 'B'] as const).filter((group) =>
      LEG_GROUPS[group].some((id) => state.limbs[id].step),
    );
    expect(stepping.length).toBeLessThan(2);
    for (const group of stepping) stepped.add(group);
    // G4 is the hindmost left leg, and the first to be left behind. At rest its tip is about 2.3 L
    // from pos.
    expect(distance(state.limbs.G4.tip, state.pos)).toBeLessThan(4.5 * L);
  });
  expect(state.pos).toEqual(ahead(12));
  expect([...stepped].sort()).toEqual(['A', 'B']);
});

test.each([
  ['a long way is jumped', 20, true, true],
  ['a short one is walked', 10, true, false],
  ['so is a long one when it may not jump', 20, false, false],
])('%s', (_case, units, allowJump, jumps) => {
  const { state, setBodyTarget, runUntilSettled } = robotAt();
  let highest = 0;
  setBodyTarget(ahead(units), { allowJump });
  const seconds = runUntilSettled(() => (highest = Math.max(highest, state.z)));
  // The position can be compared exactly, since both walking and jumping finish by assigning the
  // target itself.
  expect([state.pos, state.phase, highest > 0.9]).toEqual([ahead(units), 'ground', jumps]);
  expect(seconds).toBeLessThan(2);
});

test('another target during a jump is walked to after the landing', () => {
  const { state, setBodyTarget, step, runUntilSettled } = robotAt();
  setBodyTarget(ahead(20), { allowJump: true });
  step(0.1);
  // After 0.1 seconds the crouch of 0.06 is over and the robot is in the air. A jump starts only
  // from the ground, so this order just replaces the target.
  setBodyTarget(ahead(40), { allowJump: true });
  runUntilSettled();
  expect(state.pos).toEqual(ahead(40));
});

test.each([
  ['an arm reaches what is near, and the body stays', 4, false],
  ['the body comes along to what is far', 12, true],
])('%s', (_case, units, moves) => {
  const { state, reach, runUntilSettled } = robotAt();
  const limb = reach(ahead(units));
  runUntilSettled();
  // Both arms are equally far from a point straight ahead, so either will do.
  expect(['BG', 'BD']).toContain(limb);
  expect(state.limbs[limb].tip).toEqual(ahead(units));
  expect(distance(state.pos, START) > 0).toBe(moves);
});

test('lets go of everything and stands as before', () => {
  const { state, reach, fold, runUntilSettled } = robotAt();
  // The limb is changed in place, so it is copied; a shallow copy is enough because its tip is
  // replaced as a whole.
  const before = { ...state.limbs.BG };
  // A little to the left, which makes BG the nearer arm, and close enough for the body to stay.
  reach({ x: START.x + 30, y: START.y - 10 });
  runUntilSettled();
  fold();
  runUntilSettled();
  expect(state.limbs.BG).toMatchObject({ tip: before.tip, lift: 0, isFolded: true });
});

describe('whatever the clock does', () => {
  test.each([0, -1, Number.NaN, Infinity])('%d seconds change nothing', (seconds) => {
    const { state, setBodyTarget, step } = robotAt();
    setBodyTarget(ahead(5));
    step(seconds);
    expect(state.pos).toEqual(START);
  });

  test('every number stays one', () => {
    const { state, setBodyTarget, reach, resize, step, poseOf } = robotAt();
    for (const seconds of [1e-9, 0.3, 0.0166, 7, 0.011, 1e-4]) {
      reach(START); // where it stands itself
      // Replaces any body target that reach has just set.
      setBodyTarget(state.limbs.G1.tip, { allowJump: true });
      step(seconds);
      resize(L + seconds);
      const numbers = LIMBS.flatMap((id) =>
        Object.values(poseOf(id)).flatMap(({ x, y }) => [x, y]),
      );
      expect([...numbers, state.heading, state.z].every(Number.isFinite)).toBe(true);
    }
  });
});
