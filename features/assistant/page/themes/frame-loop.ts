// Draws at a pace of its own, slower than the display.

export interface FrameLoopOptions {
  /** Milliseconds from one frame to the next; asked before each. */
  interval(): number;
  draw(elapsedMs: number): void;
}

/** A timer may come a little late: the display frame after it is still in time. */
const TIMER_LEAD_MS = 8;

export function createFrameLoop({ interval, draw }: FrameLoopOptions) {
  let isRunning = false;
  let lastFrame = 0;
  let timer = 0;
  let request = 0;

  function requestFrame(): void {
    request = requestAnimationFrame(onFrame);
  }

  function onFrame(): void {
    const now = performance.now();
    const elapsed = now - lastFrame;
    const missing = interval() - elapsed;
    if (missing > 1) {
      timer = window.setTimeout(requestFrame, missing);
      return;
    }
    lastFrame = now;
    draw(elapsed);
    if (isRunning) timer = window.setTimeout(requestFrame, interval() - TIMER_LEAD_MS);
  }

  return {
    isRunning: () => isRunning,
    /** The first frame comes at once. */
    start(): void {
      isRunning = true;
      lastFrame = performance.now() - interval();
      requestFrame();
    },
    stop(): void {
      isRunning = false;
      clearTimeout(timer);
      cancelAnimationFrame(request);
    },
  };
}
