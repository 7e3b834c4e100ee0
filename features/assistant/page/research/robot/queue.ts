// What the robot still has to act out, and how quickly it must go to keep up with the research.

import type { CrawlerEvent } from '../events.ts';
import type { ResearchState } from '../state.ts';
import { clamp } from './points.ts';

export interface QueuedEvent {
  event: CrawlerEvent;
  /** What was known right after it. */
  state: ResearchState;
  /** In milliseconds, like every time given here. */
  receivedAt: number;
}

export const HURRY_SPEED = 16;
/** For each second that the oldest event waits. */
const SPEED = { least: 1.6, perSecond: 2.2, most: 8 };
/** The robot may finish what it is at after the research has ended. */
const GRACE_MS = 1500;

export function createEventQueue() {
  const events: QueuedEvent[] = [];
  let endedAt: number | undefined;
  return {
    add(queued: QueuedEvent): void {
      const { event, receivedAt } = queued;
      events.push(queued);
      if (event.type === 'done' || event.type === 'error') endedAt ??= receivedAt;
    },
    next: () => events.shift(),
    isEmpty: () => events.length === 0,
    /** Times the usual speed. */
    speedAt(now: number, isActing: boolean): number {
      const [oldest] = events;
      const isLate = endedAt !== undefined && now - endedAt >= GRACE_MS;
      if (isLate && (isActing || oldest)) return HURRY_SPEED;
      const waited = oldest ? (now - oldest.receivedAt) / 1000 : 0;
      return clamp(SPEED.least + SPEED.perSecond * waited, SPEED.least, SPEED.most);
    },
  };
}
