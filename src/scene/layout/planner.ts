// Plans the universe on a thread of its own where the page may have one.

import type { PlanRequest, UniversePlan } from './plan.ts';
import { planUniverse } from './plan.ts';

/** Rejects when the plan fails; the page itself never waits for it. */
export async function askForPlan(request: PlanRequest): Promise<UniversePlan> {
  let worker: Worker;
  try {
    worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  } catch {
    return planUniverse(request); // published sites allow no workers
  }
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<UniversePlan>) => resolve(data);
      worker.onerror = (event) => reject(new Error(event.message || 'The layout worker failed'));
      worker.postMessage(request);
    });
  } finally {
    worker.terminate();
  }
}
