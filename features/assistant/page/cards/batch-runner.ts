// Creates what the user agreed to, one after the other, and never anything else.

import { type BatchItem, type BatchPlan, validateBatchPlan } from './batch-rules.ts';

export interface BatchItemState {
  id: string;
  /** `pending`: not tried. */
  status: 'created' | 'excluded' | 'pending' | 'failed';
  /** With it, the creation can be taken back. */
  actionId?: string;
  /** A code: why it is pending or failed. */
  error?: string;
}

export type CreateBatchItem = (
  item: BatchItem,
  vaultId: string,
  madeFrom?: readonly string[],
) => Promise<{ ok: true; actionId?: string } | { ok: false; error: string }>;

/** Of the notes that the plan was made from, `madeFrom` are those that may keep the new ones private. */
export type BatchRunner = (
  plan: BatchPlan,
  selected: readonly string[],
  consentKey: string,
  shouldStop: () => boolean,
  madeFrom?: readonly string[],
) => Promise<BatchItemState[]>;

/** What exactly the user agreed to. */
export function batchConsentKey(plan: BatchPlan, selected: readonly string[]): string {
  validateBatchPlan(plan);
  const ids = new Set(plan.items.map(({ id }) => id));
  if (new Set(selected).size !== selected.length || selected.some((id) => !ids.has(id))) {
    throw new Error('batch_selection');
  }
  return JSON.stringify({ plan, selected: selected.toSorted() });
}

/** What a plan has created already is not created again. Rejects when a run is refused as a whole. */
export function createBatchRunner(vaultId: () => string, create: CreateBatchItem): BatchRunner {
  const known = new Map<string, { text: string; states: Map<string, BatchItemState> }>();
  const running = new Set<string>();

  return async (given, selected, consentKey, shouldStop, madeFrom = given.madeFrom) => {
    if (batchConsentKey(given, selected) !== consentKey) throw new Error('batch_consent_changed');
    const plan = structuredClone(given); // whatever becomes of the original meanwhile
    const chosen = new Set(selected);
    if (running.has(plan.id)) throw new Error('batch_running');
    const text = JSON.stringify(plan);
    const run = known.get(plan.id) ?? { text, states: new Map() };
    if (run.text !== text) throw new Error('batch_plan_changed');
    known.set(plan.id, run);
    running.add(plan.id);
    const { states } = run;
    const isCreated = (id: string) => states.get(id)?.status === 'created';
    try {
      for (const item of plan.items) {
        if (isCreated(item.id)) continue;
        states.set(item.id, await nextState(item));
      }
    } finally {
      running.delete(plan.id);
    }
    return plan.items.map(({ id }) => ({ ...states.get(id)! }));

    async function nextState(item: BatchItem): Promise<BatchItemState> {
      const { id } = item;
      const pending = (error: string) => ({ id, status: 'pending' as const, error });
      if (!chosen.has(id)) return { id, status: 'excluded' };
      if (shouldStop()) return pending('stopped');
      if (vaultId() !== plan.vaultId) return pending('vault_changed');
      if (!item.dependsOn.every(isCreated)) return pending('dependency_not_created');
      try {
        const done = await create(item, plan.vaultId, madeFrom);
        if (!done.ok) return { id, status: 'failed', error: done.error || 'write_failed' };
        return { id, status: 'created', ...(done.actionId && { actionId: done.actionId }) };
      } catch (error) {
        return { id, status: 'failed', error: (error as Error).message || 'write_failed' };
      }
    }
  };
}
