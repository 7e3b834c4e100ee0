// The robot types: each key has its place on the field.

import { endTyping, typeText } from '../browser/typed-text.ts';
import { type Act, HOLD_SECONDS, release, settled, walkTo } from './act.ts';
import type { Gesture } from './player.ts';

/** The rest appears at once. */
const TAPPED_CHARS = 32;
const TAP_SECONDS = 0.025;
const PADDING = 12;
const HANDS = ['BG', 'BD', 'G1', 'D1'] as const;

export function* typeInto(act: Act, field: HTMLElement, text: string): Gesture {
  const { robot, ground } = act;
  const { left, right, bottom, y, width, height } = ground.boxOf(field);
  const { L } = robot.state.spec;
  const middle = y + height / 2;
  typeText(field, '');
  yield* walkTo(act, { x: left + Math.min(0.3 * width, 6 * L), y: bottom + 2.2 * L });

  const letters = [...text].slice(0, TAPPED_CHARS);
  const keyWidth = Math.max(1, width - 2 * PADDING) / Math.max(1, letters.length);
  for (const index of letters.keys()) {
    const key = { x: left + PADDING + index * keyWidth, y: middle };
    const hand = HANDS[index % HANDS.length]!;
    if (robot.canReach(hand, key)) robot.setLimbTarget(hand, key);
    else robot.reach(key, { withFrontLegs: true, isHeld: true });
    typeText(field, letters.slice(0, index + 1).join(''));
    yield TAP_SECONDS;
  }
  typeText(field, text);
  robot.reach({ x: right - 10, y: middle });
  yield settled(act);
  yield HOLD_SECONDS;
  release(act);
  endTyping(field);
}
