// Work that waits: until things have been quiet for a while, or for a time at most.

/** Runs `work` when `ms` have passed since the last `start`. */
export function createDelay(ms: number, work: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => clearTimeout(timer);
  return {
    start(): void {
      stop();
      timer = setTimeout(work, ms);
    },
    stop,
  };
}

/** Runs `work` when `ms` have passed since the first `start`, however many follow it meanwhile. */
export function createDeadline(ms: number, work: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const run = () => {
    stop();
    work();
  };
  return {
    start(): void {
      timer ??= setTimeout(run, ms);
    },
    /** At once, if anything waits. */
    finish(): void {
      if (timer !== undefined) run();
    },
    stop,
  };
}
