// What the last layout left: a start on an unchanged vault finds everyone in place, and one on a changed
// vault leaves everyone where they were.

import { readStoredString, removeStoredKey } from '#base/page/storage/index.ts';
import { readKept, readKeptText, writeKept } from '../sync/kept-universe.ts';
import { type Packed, packText } from './packed.ts';
import type { UniversePlan } from './plan.ts';

export interface KeptPlan {
  /** See `signatureOf`. */
  signature: string | null;
  plan: ShownPlan;
}

/** What only the next plan wants, or whoever counts notes: most of its bytes. */
const DETAILS = ['ids', 'domains', 'fringe'] as const;

type Detail = (typeof DETAILS)[number];

/** Enough of a plan to show it. Its details may still lie on the disk. */
export type ShownPlan = Omit<UniversePlan, Detail> & Record<Detail, Packed | Blob>;

const KEPT_PLAN = 'plan';
const KEPT_ANCHORS = 'anchors';

/** Ask early: opening the page's database takes a while. */
export function readKeptPlan(): Promise<KeptPlan | undefined> {
  return readKept<KeptPlan>(KEPT_PLAN);
}

/** All but its `anchorCache`, which lies beside it. */
export function keepPlan(signature: string | null, plan: UniversePlan): Promise<unknown> {
  const kept: ShownPlan = { ...plan, anchorCache: new Uint8Array() };
  for (const detail of DETAILS) kept[detail] = new Blob([plan[detail]]);
  return writeKept(KEPT_PLAN, { signature, plan: kept } satisfies KeptPlan);
}

export function isComplete(plan: ShownPlan): plan is UniversePlan {
  return !DETAILS.some((detail) => plan[detail] instanceof Blob);
}

/** Null when its details can no longer be read. */
export async function completePlan(plan: ShownPlan): Promise<UniversePlan | null> {
  if (isComplete(plan)) return plan;
  const whole = { ...plan };
  for (const detail of DETAILS) {
    const value = plan[detail];
    if (value instanceof Blob) whole[detail] = (await readKeptText(value)) ?? value;
  }
  return isComplete(whole) ? whole : null;
}

/** The `anchorCache` of the last plan that was shown; null when there is none. */
export async function readAnchors(): Promise<Packed | null> {
  const text = readStoredString('MULTISPHERE_ANCHORS');
  return text === null ? ((await readKept<Packed>(KEPT_ANCHORS)) ?? null) : packText(text);
}

export async function keepAnchors(anchors: Packed): Promise<void> {
  if (await writeKept(KEPT_ANCHORS, anchors)) removeStoredKey('MULTISPHERE_ANCHORS');
}

/** Earlier versions left them in the page's small storage, which every start reads as a whole. */
export async function moveAnchors(): Promise<void> {
  const text = readStoredString('MULTISPHERE_ANCHORS');
  if (text !== null) await keepAnchors(packText(text));
}
