// What the journal keeps of how hard a turn thought, and whether that was enough.

import { buildDecisionRecord, type DecisionRecord } from '#base/common/decisions.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { EffortOutcome } from '../loop/tool-loop.ts';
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
