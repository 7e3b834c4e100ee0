// The thread that plans the universe, and keeps the plan for the next start.

import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { keepPlan } from './kept-plan.ts';
import type { PlanRequest } from './plan.ts';
import { planUniverse } from './plan.ts';

export interface PlanOrder {
  request: PlanRequest;
  signature: string | null;
  universe: string;
}

self.onmessage = async ({ data }: MessageEvent<PlanOrder>) => {
  const plan = planUniverse(data.request);
  const copy = structuredClone(plan);
  const columns = Object.values(plan).filter((value) => ArrayBuffer.isView(value));
  self.postMessage(plan, { transfer: columns.map(({ buffer }) => buffer) });
  setActiveUniverseId(data.universe);
  await keepPlan(data.signature, copy);
  self.close();
};
