// Work that must not run side by side.

/** Each piece begins when those before it have settled; its caller hears of its own outcome. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work);
    last = result.catch(() => {}); // the next one gets its turn all the same
    return result;
  };
}
