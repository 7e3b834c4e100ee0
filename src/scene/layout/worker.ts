// The thread that plans the universe.

import type { PlanRequest } from './plan.ts';
import { planUniverse } from './plan.ts';

self.onmessage = ({ data }: MessageEvent<PlanRequest>) => {
  const plan = planUniverse(data);
  const columns = Object.values(plan).filter((value) => ArrayBuffer.isView(value));
  self.postMessage(plan, { transfer: columns.map(({ buffer }) => buffer) });
};
