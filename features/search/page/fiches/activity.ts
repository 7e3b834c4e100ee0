// How long nobody has touched the page.

import { IDLE_START_MS } from './scheduler.ts';

/** Moves of the pointer come in hundreds: one a second tells enough. */
const MOVE_INTERVAL_MS = 1000;

/** Whoever works in another window does not need this one. */
export function watchUserActivity(): { msSince(): number; stop(): void } {
  const watching = new AbortController();
  const options = { capture: true, passive: true, signal: watching.signal };
  let last = Date.now();
  let lastMove = 0;
  for (const type of ['keydown', 'pointerdown', 'wheel', 'touchstart'] as const) {
    document.addEventListener(type, () => void (last = Date.now()), options);
  }
  document.addEventListener(
    'pointermove',
    () => {
      const now = Date.now();
      if (now - lastMove < MOVE_INTERVAL_MS) return;
      last = now;
      lastMove = now;
    },
    options,
  );
  return {
    msSince() {
      const passed = Date.now() - last;
      return document.hasFocus() ? passed : Math.max(passed, IDLE_START_MS);
    },
    stop: () => watching.abort(),
  };
}
