// Plans the universe on a thread of its own where the page may have one.

import { runInSlices } from '#base/page/slices.ts';
import { getActiveUniverseId } from '#base/page/storage/index.ts';
import { keepPlan } from './kept-plan.ts';
import type { PlanRequest, UniversePlan } from './plan.ts';
import { planSteps } from './plan.ts';
import type { PlanOrder } from './worker.ts';

let prepared: Worker | undefined;

/** Called early, it spares the next plan the start of its thread. */
export function preparePlanner(): void {
  try {
    prepared ??= startWorker();
  } catch {
    // no thread will be needed either
  }
}

function startWorker(): Worker {
  return new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
}

/**
 * The plan is kept for the next start under `signature`. Rejects when it fails; the page itself never
 * waits for it.
 */
export async function askForPlan(
  request: PlanRequest,
  signature: string | null,
): Promise<UniversePlan> {
  let worker: Worker;
  try {
    worker = prepared ?? startWorker();
    prepared = undefined;
  } catch {
    const plan = await runInSlices(planSteps(request)); // published sites allow no workers
    void keepPlan(signature, plan);
    return plan;
  }
  return new Promise((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<UniversePlan>) => resolve(data);
    worker.onerror = (event) => {
      worker.terminate();
      reject(new Error(event.message || 'The layout worker failed'));
    };
    const universe = getActiveUniverseId();
    worker.postMessage({ request, signature, universe } satisfies PlanOrder, {
      transfer: request.notes.map(({ buffer }) => buffer),
    });
  });
}
