// The thread of the free layout. It tells how far it is about once a second, and when it is done.

import type { ForceGraph } from './run.ts';
import { createForceLayout } from './run.ts';

const REPORT_MS = 1000;

export interface ForceReport {
  positions: Float32Array;
  done: boolean;
}

self.onmessage = ({ data }: MessageEvent<ForceGraph>) => {
  const run = createForceLayout(data);
  for (let done = false; !done; ) {
    done = run.advance(REPORT_MS);
    const positions = run.positions();
    self.postMessage({ positions, done } satisfies ForceReport, { transfer: [positions.buffer] });
  }
};
