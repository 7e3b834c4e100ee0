/*
 * Checks how waiting events and the end of a research set the robot's speed. Events go into a
 * fresh queue with a receipt time of 0, so the `now` passed to `speedAt` is also how long they
 * have waited.
 */
import { expect, test } from 'vitest';
import type { ResearchStep } from '../events.ts';
import { newResearchState } from '../state.ts';
import { createEventQueue } from './queue.ts';

const state = newResearchState('r', 0);
const event = (step: ResearchStep) => ({ ...step, researchId: 'r', at: 0 });
const SYNTH = event({ type: 'synth' });
const DONE = event({ type: 'done', stopped: false });

// One second of waiting gives 1.6 + 2.2 × 1 = 3.8, and a minute is capped at 8.
test.each([
  ['nothing waits', [], 60_000, true, 1.6],
  ['an event waits for a second', [SYNTH], 1000, true, 3.8],
  ['it waits for long', [SYNTH, SYNTH], 60_000, true, 8],
  ['the research has just ended', [DONE], 1000, true, 3.8],
  ['it ended a while ago', [DONE], 1500, false, 16],
])('how quickly the robot acts when %s', (_case, events, now, isActing, speed) => {
  const queue = createEventQueue();
  for (const event of events) queue.add({ event, state, receivedAt: 0 });
  expect(queue.speedAt(now, isActing)).toBeCloseTo(speed);
});

test('what was played no longer drives the robot, but the end does', () => {
  const queue = createEventQueue();
  queue.add({ event: DONE, state, receivedAt: 0 });
  expect(queue.next()?.event).toBe(DONE);
  // The queue is empty by now, yet the remembered end still hurries a robot that is acting; an
  // idle one falls back to the least speed.
  expect([queue.speedAt(2000, true), queue.speedAt(2000, false)]).toEqual([16, 1.6]);
});
