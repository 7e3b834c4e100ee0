// Work for every display frame that rests while nobody looks, and wakes by itself.

import { isPageActive, onPageActiveChange } from './page-activity.ts';

export interface FrameGateOptions {
  onWake?(): void;
  onSleep?(): void;
}

/** `drawFrame` gets the frame's time; answering false stops the gate. */
export function createFrameGate(
  drawFrame: (time: number) => unknown,
  { onWake, onSleep }: FrameGateOptions = {},
) {
  let isStarted = false;
  let request = 0;

  const unsubscribe = onPageActiveChange((active) => {
    if (!isStarted) return;
    if (active) {
      onWake?.();
      requestFrame();
    } else {
      cancelFrame();
      onSleep?.();
    }
  });

  return {
    start(): void {
      isStarted = true;
      requestFrame();
    },
    stop,
    /** The owner wants frames, whether or not there are any now. */
    isStarted: () => isStarted,
    isRunning: () => isStarted && request !== 0,
    dispose(): void {
      stop();
      unsubscribe();
    },
  };

  function requestFrame(): void {
    if (!isStarted || request !== 0 || !isPageActive()) return;
    request = requestAnimationFrame((time) => {
      request = 0;
      if (isStarted && drawFrame(time) === false) stop();
      requestFrame();
    });
  }

  function stop(): void {
    isStarted = false;
    cancelFrame();
  }

  function cancelFrame(): void {
    cancelAnimationFrame(request);
    request = 0;
  }
}
