// What every gesture is made of: going somewhere, touching something, waiting until it is done.

import type { TextValues } from '#contract/texts/lookup.ts';
import type { CrawlerBrowser } from '../browser/browser.ts';
import type { RobotSim, WalkOptions } from './body.ts';
import { LIMBS, type LimbId } from './body-plan.ts';
import type { ReachOptions } from './body-reach.ts';
import type { Ground } from './ground.ts';
import type { PageNotes } from './page-notes.ts';
import type { Gesture, Wait } from './player.ts';
import { distance, type Point } from './points.ts';
import type { Sketch } from './sketch.ts';

export interface Act {
  robot: RobotSim;
  browser: CrawlerBrowser;
  ground: Ground;
  notes: PageNotes;
  sketch: Sketch;
  hurries(): boolean;
  /** Says what the robot is at: `crawler.live.<line>`. */
  say(line: string, values?: TextValues): void;
}

/** Seconds for which a small gesture stays to be seen. */
export const HOLD_SECONDS = 0.06;
/** In L. */
const STILL = 0.02;

/** Until the robot is where it was sent, or gets no nearer. */
export function settled({ robot, ground }: Act): Wait {
  let last: readonly Point[] = [];
  let stillLooks = 0;
  return () => {
    if (!ground.isStill()) return false;
    if (robot.isSettled()) return true;
    const { pos, limbs, phase, spec } = robot.state;
    const places = [pos, ...LIMBS.map((id) => limbs[id].tip)];
    const isStill =
      phase === 'ground' &&
      last.length > 0 &&
      places.every((place, index) => distance(place, last[index]!) < STILL * spec.L);
    last = places;
    stillLooks = isStill ? stillLooks + 1 : 0;
    return stillLooks === 2;
  };
}

export function* bringIntoView({ ground }: Act, element: Element): Gesture {
  ground.scrollTo(element);
  yield ground.isStill;
}

export function* walkTo(act: Act, point: Point, options?: WalkOptions): Gesture {
  act.robot.setBodyTarget(point, options);
  yield settled(act);
}

/** Lays a limb on the point, does something there, and takes the limb back. */
export function* touch(
  act: Act,
  point: Point,
  { onTouch = () => {}, ...options }: ReachOptions & { onTouch?(): void } = {},
): Gesture {
  const limb = act.robot.reach(point, options);
  yield settled(act);
  onTouch();
  yield HOLD_SECONDS;
  act.robot.setLimbTarget(limb);
}

/** Lays its arms on the upper corners and its front legs on the lower ones. */
export function* embrace(act: Act, { left, right, top, bottom }: DOMRect): Gesture {
  const { robot } = act;
  robot.setLimbTarget('BG', { x: left, y: top });
  robot.setLimbTarget('BD', { x: right, y: top });
  robot.setLimbTarget('G1', { x: left, y: bottom });
  robot.setLimbTarget('D1', { x: right, y: bottom });
  yield settled(act);
}

export function release({ robot }: Act, limbs: readonly LimbId[] = LIMBS): void {
  for (const id of limbs) robot.setLimbTarget(id);
}

/** Shows by its sensor that it noticed something. */
export function* notice({ robot }: Act, strength: number): Gesture {
  robot.pulse(strength);
  yield HOLD_SECONDS;
}
