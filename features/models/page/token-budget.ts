// The tokens that this month's model calls used, in the open universe.

import { recordOf } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';

export interface BudgetUsage {
  /** YYYY-MM, local time. */
  monthKey: string;
  total: number;
  byTier: Record<string, number>;
  byProvider: Record<string, number>;
  /** Milliseconds since the epoch; 0 before the first call. */
  updatedAt: number;
}

/** A successful call's tokens; any other result counts nothing. */
export function recordLlmUsage(
  result: { ok: boolean; provider?: string; usage?: Readonly<Record<string, unknown>> },
  tier?: string,
): void {
  if (!result?.ok || !result.usage) return;
  const { usage, provider } = result;
  recordTokenUsage({
    provider,
    tier,
    promptTokens: usage.prompt_tokens ?? usage.input_tokens,
    completionTokens: usage.completion_tokens ?? usage.output_tokens,
  });
}

/** Never fails the call that it counts. */
export function recordTokenUsage(call: {
  provider?: string | undefined;
  tier?: string | undefined;
  promptTokens?: unknown;
  completionTokens?: unknown;
}): void {
  try {
    const tokens = numberOf(call.promptTokens) + numberOf(call.completionTokens);
    if (tokens <= 0) return;
    const usage = readBudgetUsage();
    const tier = (call.tier || 'unknown').toLowerCase();
    const provider = (call.provider || 'unknown').toLowerCase();
    store({
      monthKey: usage.monthKey,
      total: usage.total + tokens,
      byTier: { ...usage.byTier, [tier]: numberOf(usage.byTier[tier]) + tokens },
      byProvider: {
        ...usage.byProvider,
        [provider]: numberOf(usage.byProvider[provider]) + tokens,
      },
      updatedAt: Date.now(),
    });
  } catch (error) {
    console.warn('[budget] recordUsage failed:', error);
  }
}

/** The record of an earlier month counts as empty. */
export function readBudgetUsage(): BudgetUsage {
  const stored = readStoredJson<Partial<BudgetUsage> | null>('BUDGET_USAGE', null);
  const monthKey = budgetMonthKey();
  const current = stored?.monthKey === monthKey ? stored : {};
  return {
    monthKey,
    total: numberOf(current.total),
    byTier: current.byTier ?? {},
    byProvider: current.byProvider ?? {},
    updatedAt: numberOf(current.updatedAt),
  };
}

/** Answers whether this month's tokens last for more, whatever the settings say by then. */
export async function followTokenLimit(): Promise<() => boolean> {
  const { read, onChanged } = getOrvane()?.settings ?? {};
  const limitOf = (settings: unknown) =>
    Number(recordOf(recordOf(settings).budget).monthlyTokenLimit) || 0;
  let limit = limitOf(await read?.().catch(() => undefined));
  onChanged?.(({ settings }) => {
    limit = limitOf(settings);
  });
  return () => limit <= 0 || readBudgetUsage().total < limit;
}

export function resetBudgetUsage(): BudgetUsage {
  const usage = { monthKey: budgetMonthKey(), total: 0, byTier: {}, byProvider: {}, updatedAt: 0 };
  store(usage);
  return usage;
}

function budgetMonthKey(date = new Date()): string {
  return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}`;
}

/** Between 0 and 1; 0 without a limit. */
export function usageRatio(used: number, limit: number | null | undefined): number {
  return limit && limit > 0 ? Math.min(1, Math.max(0, used / limit)) : 0;
}

function store(usage: BudgetUsage): void {
  writeStoredJson('BUDGET_USAGE', usage);
  eventBus.emit('budget:changed', { total: usage.total, monthKey: usage.monthKey });
}

function numberOf(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : 0;
}
