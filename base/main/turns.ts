// One run at a time of work whose callers each want a result younger than their call.

/** A call made during a run gets the next run, together with all others made meanwhile. */
export function createTurns<Result>(work: () => Promise<Result>): () => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  let next: Promise<Result> | undefined;
  return () => {
    next ??= last.then(() => {
      next = undefined;
      const run = work();
      last = run.catch(() => {}); // the callers hear of it
      return run;
    });
    return next;
  };
}
