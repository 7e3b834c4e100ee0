// What the last layout left: a start on an unchanged vault finds everyone in place, and one on a changed
// vault leaves everyone where they were.

import { readStoredString, removeStoredKey } from '#base/page/storage/index.ts';
import { readKept, writeKept } from '../sync/kept-universe.ts';
import { type Packed, packText } from './packed.ts';
import type { UniversePlan } from './plan.ts';

export interface KeptPlan {
  /** See `signatureOf`. */
  signature: string | null;
  plan: UniversePlan;
}

const KEPT_PLAN = 'plan';
const KEPT_ANCHORS = 'anchors';

/** Ask early: opening the page's database takes a while. */
export function readKeptPlan(): Promise<KeptPlan | undefined> {
  return readKept<KeptPlan>(KEPT_PLAN);
}

/** All but its `anchorCache`, which only the next plan wants. */
export function keepPlan(signature: string | null, plan: UniversePlan): Promise<unknown> {
  const anchorCache = new Uint8Array();
  return writeKept(KEPT_PLAN, { signature, plan: { ...plan, anchorCache } } satisfies KeptPlan);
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
