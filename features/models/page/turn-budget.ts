// What one turn of the assistant has cost, and whether another call that it could do without still
// fits.

import { recordOf } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import type { LlmAnswer, LlmModelName } from '../common/types.ts';

const TURN_BUDGET = Object.freeze({
  /** Dollars for a turn. */
  turnUsd: 0.05,
  /** Dollars for one call to a strong model. */
  strongUsd: 0.04,
  /** Tokens for a turn, where a price is unknown. */
  turnTokens: 60_000,
  charsPerToken: 3.5,
  minOutputTokens: 800,
  outputFactor: 1.2,
});

export interface TurnBudget {
  readonly usd: number;
  readonly tokens: number;
  /** A call had no known price: `usd` is not all. */
  readonly unknownPrice: boolean;
  /** Of the last answer, from which the next one is estimated. */
  readonly lastPromptChars: number;
  readonly lastAnswerTokens: number;
}

/** Dollars for a million tokens. */
export interface ModelPrice {
  inPer1M: number;
  outPer1M: number;
}

export function emptyTurnBudget(): TurnBudget {
  return { usd: 0, tokens: 0, unknownPrice: false, lastPromptChars: 0, lastAnswerTokens: 0 };
}

/** `promptChars` is given for answers only. */
export function addTurnUsage(
  budget: TurnBudget,
  usage: LlmAnswer['usage'],
  price: ModelPrice | null,
  { promptChars }: { promptChars?: number } = {},
): TurnBudget {
  const counts = recordOf(usage);
  const input = firstCount(counts.prompt_tokens, counts.input_tokens);
  const output = firstCount(counts.completion_tokens, counts.output_tokens);
  return {
    usd: budget.usd + (price ? costOf(input, output, price) : 0),
    tokens: budget.tokens + input + output,
    unknownPrice: budget.unknownPrice || price === null,
    lastPromptChars: promptChars ?? budget.lastPromptChars,
    lastAnswerTokens: promptChars === undefined ? budget.lastAnswerTokens : output,
  };
}

/** Whether one more call is allowed; a strong model only at a known price. */
export function withinTurnBudget(
  budget: TurnBudget,
  price: ModelPrice | null,
  kind: 'strong' | 'retry' | 'repair',
): boolean {
  const { turnUsd, strongUsd, turnTokens, charsPerToken, minOutputTokens, outputFactor } =
    TURN_BUDGET;
  const input = Math.ceil(budget.lastPromptChars / charsPerToken);
  const output = Math.max(minOutputTokens, Math.ceil(budget.lastAnswerTokens * outputFactor));
  const cost = price && costOf(input, output, price);
  if (cost !== null && budget.usd + cost > turnUsd) return false;
  if (kind === 'strong') return cost !== null && cost <= strongUsd;
  const isPriced = cost !== null && !budget.unknownPrice;
  return isPriced || budget.tokens + input + output <= turnTokens;
}

/** Null while nobody knows it. */
export function modelPrice(
  models: Settings['models'],
  { provider, model }: LlmModelName,
  isFree: (provider: string) => boolean,
): ModelPrice | null {
  if (isFree(provider)) return { inPer1M: 0, outPer1M: 0 };
  const entry = Object.values(models).find(
    (known) => known.provider === provider && known.model === model,
  );
  const { priceInPer1M: inPer1M, priceOutPer1M: outPer1M } = entry ?? {};
  return typeof inPer1M === 'number' && typeof outPer1M === 'number' ? { inPer1M, outPer1M } : null;
}

function costOf(input: number, output: number, { inPer1M, outPer1M }: ModelPrice): number {
  return (input * inPer1M + output * outPer1M) / 1_000_000;
}

function firstCount(...counts: unknown[]): number {
  const isCount = (count: unknown) => Number.isFinite(count) && (count as number) > 0;
  return (counts.find(isCount) as number | undefined) ?? 0;
}
