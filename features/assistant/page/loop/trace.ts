// Where the time of a turn goes: one line in the console, and the same in short for the journal.

import { recordOf } from '#base/common/records.ts';
import type { LlmAnswer } from '#features/models/common/types.ts';
import type { TurnEvent } from './events.ts';

type Milliseconds = number;

interface TokenCounts {
  prompt: number | null;
  completion: number | null;
  reasoning: number | null;
}

type CallTiming = [Milliseconds, ...(number | null)[]];

/** Null until it is known. */
export interface TurnTiming {
  v: 1;
  route: Milliseconds | null;
  prep: Milliseconds | null;
  decide: CallTiming[];
  tools: [tool: string, Milliseconds][];
  /** From the start of the turn to the first word of the answer. */
  first: Milliseconds | null;
  answer: CallTiming | null;
  /** What was done with the answer once it was there. */
  checks: Milliseconds | null;
  total: Milliseconds | null;
}

export function createTurnTrace(now: () => number = () => performance.now()) {
  const startedAt = now();
  const since = (start: number): Milliseconds => Math.round(now() - start);
  const pending = new Map<number, number>();
  let answeredAt: number | undefined;
  const timing: TurnTiming = {
    v: 1,
    route: null,
    prep: null,
    decide: [],
    tools: [],
    first: null,
    answer: null,
    checks: null,
    total: null,
  };

  async function clock(entry: CallTiming, call: Promise<LlmAnswer>): Promise<LlmAnswer> {
    const start = now();
    try {
      const answer = await call;
      entry.push(...tokensOf(answer));
      return answer;
    } finally {
      entry[0] = since(start);
    }
  }

  return {
    /** The record of the route in the journal, which is to hold the timing too. */
    decideId: undefined as string | undefined,
    async time<Result>(phase: 'route' | 'prep', work: Promise<Result>): Promise<Result> {
      const start = now();
      try {
        return await work;
      } finally {
        timing[phase] = since(start);
      }
    },
    /** A short call of a model: a decision, a choice among notes. */
    decide(call: Promise<LlmAnswer>): Promise<LlmAnswer> {
      const entry: CallTiming = [0];
      timing.decide.push(entry);
      return clock(entry, call);
    },
    async answer(call: Promise<LlmAnswer>): Promise<LlmAnswer> {
      timing.answer = [0];
      try {
        return await clock(timing.answer, call);
      } finally {
        answeredAt = now();
      }
    },
    onWords(): void {
      timing.first ??= since(startedAt);
    },
    onEvent(event: TurnEvent): void {
      if (event.type === 'tool-call') pending.set(event.index, now());
      if (event.type !== 'tool-outcome') return;
      const start = pending.get(event.index);
      if (start !== undefined) timing.tools.push([event.call.tool, since(start)]);
    },
    /** Once, on every way out of the turn. */
    finish(): TurnTiming {
      if (timing.total === null) {
        timing.total = since(startedAt);
        if (answeredAt !== undefined) timing.checks = since(answeredAt);
        console.info(formatTurnTiming(timing));
      }
      return timing;
    },
  };
}

export type TurnTrace = ReturnType<typeof createTurnTrace>;

function formatTurnTiming(timing: TurnTiming): string {
  const { route, prep, decide, tools, first, answer, checks, total } = timing;
  const part = (name: string, value: Milliseconds | null) =>
    value === null ? [] : [`${name}=${value}ms`];
  const call = (name: string, [ms, ...tokens]: CallTiming) =>
    `${name}=${ms}ms${describeTokens(tokens)}`;
  return [
    '[kivo-timing]',
    ...part('route', route),
    ...part('prep', prep),
    ...decide.map((timing, index) => call(`decide#${index + 1}`, timing)),
    ...tools.map(([tool, ms], index) => `tool#${index + 1}:${tool}=${ms}ms`),
    ...part('first', first),
    ...(answer ? [call('answer', answer)] : []),
    ...part('checks', checks),
    ...part('total', total),
  ].join(' ');
}

/** Each provider counts under names of its own; null when it does not count. */
function normalizeTokenUsage(usage: unknown): TokenCounts | null {
  const counts = recordOf(usage);
  const first = (...values: unknown[]) =>
    (values.find((value) => Number.isFinite(value)) as number | undefined) ?? null;
  const prompt = first(counts.prompt_tokens, counts.input_tokens, counts.promptTokenCount);
  const completion = first(
    counts.completion_tokens,
    counts.output_tokens,
    counts.candidatesTokenCount,
  );
  const reasoning = first(
    recordOf(counts.completion_tokens_details).reasoning_tokens,
    recordOf(counts.output_tokens_details).reasoning_tokens,
    counts.thoughtsTokenCount,
    counts.reasoning_tokens,
  );
  const isCounted = [prompt, completion, reasoning].some((count) => count !== null);
  return isCounted ? { prompt, completion, reasoning } : null;
}

function tokensOf({ usage }: LlmAnswer): (number | null)[] {
  const counts = normalizeTokenUsage(usage);
  return counts ? [counts.prompt, counts.completion, counts.reasoning] : [];
}

function describeTokens(tokens: readonly (number | null)[]): string {
  const known = ['in', 'out', 'r'].flatMap((name, index) => {
    const count = tokens[index] ?? null;
    return count === null ? [] : [`${name}=${count}`];
  });
  return known.length === 0 ? '' : `(${known.join(' ')})`;
}
