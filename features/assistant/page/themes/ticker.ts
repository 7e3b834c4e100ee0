// One clock for many small backgrounds.

import { prefersStillness } from '#base/page/motion.ts';

export interface TickerMember {
  frame(elapsedMs: number): void;
}

const INTERVAL_MS = 1000 / 15;

export function createBackgroundTicker() {
  const members = new Set<TickerMember>();
  let isStarted = false;
  let request = 0;
  let lastTick = 0;

  function requestTick(): void {
    // `request` is 0 while no frame is pending, which keeps a second loop from starting when the
    // page becomes visible again.
    if (isStarted && request === 0 && !document.hidden) request = requestAnimationFrame(tick);
  }

  function tick(): void {
    request = 0;
    const now = performance.now();
    const elapsed = now - lastTick;
    // Without the millisecond of slack, a frame due after 66.7 ms but arriving a hair early would
    // wait for the next one, about 83 ms at 60 Hz.
    if (elapsed >= INTERVAL_MS - 1) {
      lastTick = now;
      // They show what they are, but do not move, where motion is not wanted.
      for (const member of [...members]) member.frame(prefersStillness() ? 0 : elapsed);
    }
    requestTick();
  }

  return {
    add: (member: TickerMember) => void members.add(member),
    remove: (member: TickerMember) => void members.delete(member),
    start(): void {
      if (isStarted) return;
      isStarted = true;
      // Set back by one interval so that the first tick draws at once.
      lastTick = performance.now() - INTERVAL_MS;
      document.addEventListener('visibilitychange', requestTick);
      requestTick();
    },
    stop(): void {
      isStarted = false;
      cancelAnimationFrame(request);
      request = 0;
      document.removeEventListener('visibilitychange', requestTick);
    },
  };
}
