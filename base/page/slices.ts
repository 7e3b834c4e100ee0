// Long work in slices: the page draws and answers between them.

const SLICE_MS = 8;

/** Await the answer between the steps of the work: it gives way where a slice is over. */
export function createSlices(): () => Promise<void> {
  let start = performance.now();
  return async () => {
    if (performance.now() - start < SLICE_MS) return;
    await nextTurn();
    start = performance.now();
  };
}

/** Does work that gives way between its steps. */
export async function runInSlices<Result>(work: Generator<void, Result>): Promise<Result> {
  const breathe = createSlices();
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
    await breathe();
  }
}

/** A timer would wait 4 ms each time. */
function nextTurn(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}
