// The plan that the last layout left: a start on an unchanged vault finds everyone in place.

import { readKept, writeKept } from '../sync/kept-universe.ts';
import type { UniversePlan } from './plan.ts';

export interface KeptPlan {
  /** Of the request that it answers. */
  signature: string;
  plan: UniversePlan;
}

const KEPT_PLAN = 'plan';

/** Ask early: opening the page's database takes a while. */
export function readKeptPlan(): Promise<KeptPlan | undefined> {
  return readKept<KeptPlan>(KEPT_PLAN);
}

/** All but its `anchorCache`, which the page stores by itself. */
export function keepPlan(signature: string, plan: UniversePlan): Promise<void> {
  const anchorCache = new Uint8Array();
  return writeKept(KEPT_PLAN, { signature, plan: { ...plan, anchorCache } } satisfies KeptPlan);
}
