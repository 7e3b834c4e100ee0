// What the journal keeps of how hard a turn thought, and whether that was enough.

import { buildDecisionRecord, type DecisionRecord } from '#base/common/decisions.ts';
import type { PioneersSample } from '#contract/channels/desktop.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { AnswerDefect } from '../loop/defects.ts';
import type { EffortOutcome } from '../loop/tool-loop.ts';
import type { TurnTiming } from '../loop/trace.ts';
import type { EffortChoice } from './effort.ts';

export function effortDecisionRecord(
  { level, plan, reason, floor }: EffortChoice,
  { escalations, reanswered, timedOut, passed, level: finished }: EffortOutcome,
  { lang, words, now }: { lang: Language; words: number; now: number },
): DecisionRecord {
  const signals = escalations.map(({ signal }) => signal);
  const meta = { plan, reason, floor, lang, words, escalations: signals, reanswered, timedOut };
  const decision = { task: 'kivo-effort', engine: 'effort-rules-v0', choice: level } as const;
  const record = buildDecisionRecord({ ...decision, p: 1, threshold: 1, meta }, now);
  return passed ? { ...record, verdict: finished, verdictTs: now } : record;
}

const CITATION_DEFECTS: readonly AnswerDefect[] = ['citation-flagged', 'unknown-links'];

/** The numbers of a turn, without a word of it. The outcome is there when the turn was planned. */
export function turnOutcomeVerdict(
  { first, total }: Pick<TurnTiming, 'first' | 'total'>,
  outcome: EffortOutcome | undefined,
): PioneersSample {
  const sample: PioneersSample = {};
  if (first !== null) sample.firstTokenMs = first;
  if (total !== null) sample.totalMs = total;
  if (!outcome) return sample;
  const { defects, passed, escalations, level } = outcome;
  sample.citationsClean = !defects.some((defect) => CITATION_DEFECTS.includes(defect));
  if (passed) sample.effort = { chosen: escalations[0]?.from ?? level, finished: level };
  return sample;
}
