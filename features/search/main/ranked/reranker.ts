// Reads a question together with each of the first passages found, and says how well they answer it.
// A reading cannot be stopped half-way, so only as many passages are read as there is time for.

import { availableParallelism } from 'node:os';
import { diagLog } from '#base/main/diag-log.ts';
import type { SearchBudget } from '../budget.ts';
import { deviceBudget } from '../device/budgets.ts';
import { briefReason } from '../embed/brief-reason.ts';
import { findModel } from '../embed/models.ts';
import { createEmbedService, type EmbedService } from '../embed/service.ts';

export type RerankerSize = Exclude<SearchBudget['reranker'], 'off'>;

const RERANKER_MODELS: Readonly<Record<RerankerSize, string>> = {
  small: 'mmarco-mMiniLMv2-L12-H384-v1',
  base: 'bge-reranker-base',
};

const IDLE_UNLOAD_MS = 5 * 60_000;
const DEFAULT_MAX_TOKENS = 192;
/** Read while nobody knows what a passage costs. */
const CALIBRATION_PAIRS = 3;
/** Weight of the newest measure. */
const COST_EWMA = 0.3;
/** What is shorter costs more by the piece, and would mislead. */
const MIN_MEASURED_TOKENS = 256;
/** A busy moment must not switch it off for good. */
const PROBE_AFTER_SKIPS = 8;

export interface RerankOptions {
  /** Time for the reading. Defaults to as long as it takes. */
  deadlineMs?: number;
  /** Of a question and a passage together. */
  maxTokens?: number;
}

export interface Reranker {
  /**
   * How likely each of the first passages answers the question, from 0 to 1, for as many as there was
   * time. Undefined when there is no model, or no time for two.
   */
  score(
    question: string,
    passages: readonly string[],
    options?: RerankOptions,
  ): Promise<number[] | undefined>;
  /** Gives the model's memory back. */
  dispose(): void;
}

type ScoringService = Pick<EmbedService, 'load' | 'score' | 'dispose'>;

/** Loads its model with the first question. `service` is the process in which it reads. */
export function createReranker(
  size: RerankerSize,
  service: ScoringService = createEmbedService(),
): Reranker {
  let unloadTimer: NodeJS.Timeout | undefined;
  /** In milliseconds; unknown at first. */
  let costPerToken: number | undefined;
  let skips = 0;

  async function load(): Promise<boolean> {
    const name = RERANKER_MODELS[size];
    // An export for this processor may be many times faster than the general one.
    const model = findModel([{ id: `${name}-${process.arch}` }, { id: name }]);
    if (!model) return false;
    const ortThreads = Math.min(deviceBudget().ortThreads, availableParallelism());
    try {
      await service.load({ modelsDir: model.modelsDir, modelId: model.id, ortThreads });
      return true;
    } catch (error) {
      diagLog('search', `[search] reranker ${name} indisponible : ${briefReason(error)}`);
      return false;
    }
  }

  function affordable(count: number, { deadlineMs, maxTokens }: RerankOptions): number {
    if (!deadlineMs) return count;
    if (costPerToken === undefined) return Math.min(count, CALIBRATION_PAIRS);
    const costOfOne = costPerToken * (maxTokens ?? DEFAULT_MAX_TOKENS);
    return Math.min(count, Math.floor(deadlineMs / costOfOne));
  }

  function learnCost(ms: number, tokens: number): void {
    if (tokens < MIN_MEASURED_TOKENS) return;
    const cost = ms / tokens;
    costPerToken =
      costPerToken === undefined ? cost : (1 - COST_EWMA) * costPerToken + COST_EWMA * cost;
  }

  return {
    async score(question, passages, options = {}) {
      if (passages.length === 0) return [];
      if (!(await load())) return undefined;
      clearTimeout(unloadTimer);
      unloadTimer = setTimeout(service.dispose, IDLE_UNLOAD_MS).unref();

      let count = affordable(passages.length, options);
      if (count < 2) {
        skips++;
        if (skips < PROBE_AFTER_SKIPS || passages.length < 2) return undefined;
        count = 2;
      }
      skips = 0;
      const start = performance.now();
      const read = passages.slice(0, count);
      const { logits, length } = await service.score(
        question,
        read,
        options.maxTokens ?? DEFAULT_MAX_TOKENS,
      );
      learnCost(performance.now() - start, count * length);
      const width = logits.length / count;
      if (!Number.isInteger(width) || width === 0) return undefined;
      return read.map((_passage, row) => {
        const first = logits[row * width]!;
        // Two numbers weigh "does not answer" against "answers".
        return 1 / (1 + Math.exp(width === 1 ? -first : first - logits[row * width + 1]!));
      });
    },
    dispose: service.dispose,
  };
}
