// Long work on the main thread, done in slices so that pages are answered in between.

/** Ask `isDue` after each small step, and `rest` when it says so. */
export function createPacer(sliceMs = 5) {
  let start = performance.now();
  return {
    isDue: () => performance.now() - start >= sliceMs,
    async rest(): Promise<void> {
      await new Promise((resolve) => setImmediate(resolve));
      start = performance.now();
    },
  };
}

/** Runs work that pauses often, and rests when a slice is over. */
export async function inSlices<Result>(work: Generator<void, Result>): Promise<Result> {
  const pacer = createPacer();
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
    if (pacer.isDue()) await pacer.rest();
  }
}
