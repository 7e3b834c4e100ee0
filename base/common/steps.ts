// Long work that can give way between its steps.

/** Does it all at once, where nobody waits for anything else. */
export function runThrough<Result>(work: Generator<void, Result>): Result {
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
  }
}
