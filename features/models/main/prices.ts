// What an answer cost. A price that nobody published is never guessed: such a cost is not counted.

import { utcDateIso } from '#base/common/local-date.ts';
import { recordOf } from '#base/common/records.ts';
import type { CatalogModel } from '../common/catalog.ts';
import { MODEL_CATALOG, type PeakPricing, type PriceTier, pricesAt } from '../common/catalog.ts';

/** Tokens that went in and came out. */
export interface NormalizedUsage {
  inputTokens: number;
  outputTokens: number;
}

type PricedModel = Pick<CatalogModel, 'prices' | 'peak'>;

/** Models that providers still serve under a name which the catalogue has given up. */
const FORMER_NAMES: readonly { provider: string; name: RegExp; entry: PricedModel }[] = [
  {
    provider: 'deepseek',
    name: /^deepseek-(v4-flash|chat)$/,
    entry: MODEL_CATALOG['deepseek-v4-flash']!,
  },
  {
    provider: 'anthropic',
    name: /^claude-sonnet-4-5/,
    entry: { prices: [{ tiers: [{ inPer1M: 3, outPer1M: 15 }] }] },
  },
];

/** In dollars; null when the price is unknown. */
export function computeCostUsd(
  provider: string,
  model: string,
  { inputTokens, outputTokens }: NormalizedUsage,
  at: Date,
): number | null {
  const entry = findPriced(provider, model);
  const block = entry && pricesAt(entry, utcDateIso(at));
  if (!block) return null;
  const { inPer1M, outPer1M } = tierFor(block.tiers, inputTokens);
  const factor = entry.peak && isPeak(entry.peak, at) ? entry.peak.multiplier : 1;
  return (factor * (inputTokens * inPer1M + outputTokens * outPer1M)) / 1_000_000;
}

/** Null when the provider left out either count: half a usage is none. */
export function extractUsage(provider: string, raw: unknown): NormalizedUsage | null {
  const { prompt_tokens, completion_tokens, input_tokens, output_tokens } = recordOf(raw);
  const [inputTokens, outputTokens] =
    provider === 'anthropic' ? [input_tokens, output_tokens] : [prompt_tokens, completion_tokens];
  const isWhole = Number.isFinite(inputTokens) && Number.isFinite(outputTokens);
  return isWhole ? ({ inputTokens, outputTokens } as NormalizedUsage) : null;
}

function findPriced(provider: string, model: string): PricedModel | undefined {
  const listed = Object.values(MODEL_CATALOG).find(
    (entry) => entry.provider === provider && entry.model === model,
  );
  return (
    listed ??
    FORMER_NAMES.find((former) => former.provider === provider && former.name.test(model))?.entry
  );
}

function tierFor(tiers: readonly [PriceTier, ...PriceTier[]], inputTokens: number): PriceTier {
  return (
    tiers.find(({ upToInputTokens = inputTokens }) => inputTokens <= upToInputTokens) ??
    tiers.at(-1)!
  );
}

function isPeak({ windowsUtc }: PeakPricing, at: Date): boolean {
  const day = at.getUTCDay();
  const hour = at.getUTCHours() + at.getUTCMinutes() / 60;
  return day >= 1 && day <= 5 && windowsUtc.some(([from, to]) => hour >= from && hour < to);
}
