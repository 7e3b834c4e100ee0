// Work that waits until things have been quiet for a while.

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
