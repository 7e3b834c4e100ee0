// Tells how long the main process was held up while notes were indexed. Only who measures asks for it.

import { monitorEventLoopDelay } from 'node:perf_hooks';
import { diagLog } from '#base/main/diag-log.ts';

const RESOLUTION_MS = 1;

export async function watchingLoop<Result>(work: () => Promise<Result>): Promise<Result> {
  if (process.env.ORVANE_PERF_PROBE !== '1') return work();
  const delays = monitorEventLoopDelay({ resolution: RESOLUTION_MS });
  delays.enable();
  try {
    return await work();
  } finally {
    delays.disable();
    const beyond = (nanoseconds: number) =>
      Math.max(0, Math.round(nanoseconds / 1e4 - RESOLUTION_MS * 100) / 100);
    const figures = {
      samples: delays.count,
      meanMs: beyond(delays.mean),
      p50Ms: beyond(delays.percentile(50)),
      p90Ms: beyond(delays.percentile(90)),
      p99Ms: beyond(delays.percentile(99)),
      maxMs: beyond(delays.max),
    };
    diagLog('semantic', `sonde boucle du main : ${JSON.stringify(figures)}`);
  }
}
