// Runs a task when it is asked for, but not too often: what is asked meanwhile waits for one more run.

export interface RefresherOptions {
  intervalMs: number;
  /** Its failures are its own affair. */
  run(): Promise<unknown>;
}

export function createCoalescingRefresher({ intervalMs, run }: RefresherOptions) {
  let lastStart = Number.NEGATIVE_INFINITY;
  let isPending = false;
  let running: Promise<void> | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function schedule(): void {
    if (!isPending || running || timer !== undefined) return;
    const wait = Math.max(0, lastStart + intervalMs - Date.now());
    timer = setTimeout(() => void runNow(), wait);
  }

  function runNow(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    isPending = running !== null;
    if (running) return running;
    lastStart = Date.now();
    running = run()
      .then(
        () => {},
        () => {},
      )
      .finally(() => {
        running = null;
        schedule();
      });
    return running;
  }

  return {
    request(): void {
      isPending = true;
      schedule();
    },
    runNow,
    /** Does at once what was asked for. */
    flush: (): Promise<void> => (isPending ? runNow() : (running ?? Promise.resolve())),
  };
}
