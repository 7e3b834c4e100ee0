// V8 frees memory only when it needs some, and a start leaves a lot behind. Whoever has nothing to do
// gives it back at once.

import { performance } from 'node:perf_hooks';
import { getHeapStatistics, setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

const LOOK_MS = 2000;
/** Tidying up takes some ten milliseconds. */
const WORTH_BYTES = 40_000_000;
/** Share of the time since the last look spent at work. */
const REST = 0.1;

/** For this thread, as long as it runs. */
export function freeMemoryAtRest(): void {
  setFlagsFromString('--expose-gc');
  const collectGarbage: () => void = runInNewContext('gc');
  let kept = held();
  let before = performance.eventLoopUtilization();
  setInterval(() => {
    const now = performance.eventLoopUtilization();
    const { utilization } = performance.eventLoopUtilization(now, before);
    before = now;
    kept = Math.min(kept, held());
    if (utilization > REST || held() - kept < WORTH_BYTES) return;
    setFlagsFromString('--compact-on-every-full-gc');
    collectGarbage();
    setFlagsFromString('--no-compact-on-every-full-gc');
    kept = held();
  }, LOOK_MS).unref();
}

function held(): number {
  const { total_heap_size, external_memory } = getHeapStatistics();
  return total_heap_size + external_memory;
}
