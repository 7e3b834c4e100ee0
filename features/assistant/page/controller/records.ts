// What the journal keeps of how hard a turn thought, and whether that was enough.

import { buildDecisionRecord, type Decision, type DecisionRecord } from '#base/common/decisions.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import type { PioneersSample } from '#contract/channels/desktop.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { AnswerDefect } from '../loop/defects.ts';
import type { EffortOutcome } from '../loop/tool-loop.ts';
import type { TurnTiming } from '../loop/trace.ts';
import type { EffortChoice } from '../plan/effort.ts';
import { effortIndex } from '../plan/levels.ts';
import type { OneHeadsPrediction } from '../plan/one-heads.ts';
import type { NoteScopeVerdict } from '../request/open-note.ts';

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

/** From here on a guess that a request is hard would have been acted on. */
const SURE_IT_IS_HARD = 0.9;
const JOURNAL_TEXT_CHARS = 160;

/** What the classifier would have chosen, beside what became of the turn. */
export function oneHeadsShadowRecords(
  { effort, difficulty, threshold }: OneHeadsPrediction,
  { escalations, reanswered, isFast, passed, level: finished }: EffortOutcome,
  { text, lang, words, now }: { text: string; lang: Language; words: number; now: number },
): DecisionRecord[] {
  const meta = { text: cutText(text, JOURNAL_TEXT_CHARS), lang, words };
  const wasHard = reanswered || escalations.length > 0;
  const isStronger = difficulty.pHigh >= SURE_IT_IS_HARD && effortIndex(finished) >= 4;
  const settle = (
    decision: Pick<Decision, 'task' | 'choice' | 'p' | 'meta'>,
    verdict: string | null,
  ) => {
    const engine = { engine: 'tfidf-v4', mode: 'shadow', threshold } as const;
    const record = buildDecisionRecord({ ...engine, ...decision }, now);
    return passed && verdict !== null ? { ...record, verdict, verdictTs: now } : record;
  };
  return [
    settle({ task: 'kivo-effort', choice: effort.level, p: effort.p, meta }, finished),
    settle(
      {
        task: 'kivo-difficulty',
        choice: difficulty.label,
        p: difficulty.p,
        meta: { ...meta, ...(isStronger && { wouldEscalateE5: true }) },
      },
      wasHard ? 'high' : isFast ? 'low' : null,
    ),
  ];
}

/** Whether a request was taken to be about the open note. */
export function noteScopeRecord(
  { scope, rule, editIntent }: NoteScopeVerdict,
  { lang, question, now }: { lang: Language; question: string; now: number },
): DecisionRecord {
  const words = question.match(/[\p{L}\p{N}]+/gu)?.length ?? 0;
  const decision = { task: 'note-scope', engine: 'rules-v0', mode: 'shadow' } as const;
  const meta = { rule, lang, edit: editIntent, words };
  return buildDecisionRecord({ ...decision, choice: scope, p: 1, threshold: 1, meta }, now);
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
