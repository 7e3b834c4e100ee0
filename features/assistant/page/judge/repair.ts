// Completes an answer that falls short of its contract: one more call of the model, whose reply is
// only taken when it mends more than it breaks.

import { type LoopVerdict, runJudgeLoop } from '#features/models/common/judge-loop.ts';
import type { TurnEvent } from '../loop/events.ts';
import { type CompletionPlan, completionPrompt, planCompletion } from './completion-prompt.ts';
import { judgeRemedies } from './judges.ts';
import { answerWordCount } from './measures.ts';
import { applySentenceFixes, mergeCompletion } from './merge.ts';
import type { JudgeInput, JudgeVerdict, Remedy } from './verdicts.ts';

export interface CompletionInput extends Pick<JudgeInput, 'answer' | 'lang'> {
  /** Calls of a model that the turn may still make for it. */
  callsLeft: number;
  judge(answer: string): JudgeVerdict[];
}

export interface CompletionHooks {
  /** The reply of the model that answered, to a request put last. */
  ask(request: string, onChunk?: (text: string) => void): Promise<string>;
  onChunk?(text: string): void;
  onEvent?(event: TurnEvent): void;
  canGoOn(): boolean;
}

export interface CompletionResult {
  answer: string;
  /** `kept`: the reply was no better. */
  outcome: 'none' | 'skipped-budget' | 'kept' | 'merged';
}

const LEAST_WORDS = 8;
const KEPT_SHARES = { patch: 0.8, complement: 0.9, rewrite: 0 } as const;
const WEIGHTS = { thin: 1, missing: 3, citation: 3, premise: 3, language: 4 } as const;

export async function completeAnswer(
  { answer, lang, callsLeft, judge }: CompletionInput,
  { ask, onChunk, onEvent, canGoOn }: CompletionHooks,
): Promise<CompletionResult> {
  const first = judge(answer);
  const remedies = judgeRemedies(first);
  if (remedies.length === 0) return { answer, outcome: 'none' };
  const isForeign = remedies.some(({ kind }) => kind === 'language');
  if (callsLeft + (isForeign ? 1 : 0) < 1 || !canGoOn())
    return { answer, outcome: 'skipped-budget' };

  const plan = planCompletion(remedies);
  const items = [...plan.missing, ...plan.thin].map(({ label }) => label);
  const { mode, fixes } = plan;
  onEvent?.({
    type: 'answer-complete',
    mode,
    items,
    ...(fixes.length > 0 && { fixes: fixes.map(({ sentence }) => sentence) }),
  });
  const isAddition = mode === 'complement' && plan.thin.length === 0 && !plan.premise;
  let verdicts = first;
  let candidate = answer;
  try {
    await runJudgeLoop(answer, {
      maxIterations: 2,
      judge(judged) {
        candidate = judged;
        verdicts = judged === answer ? first : judge(judged);
        return loopVerdictOf(verdicts);
      },
      async onRefine() {
        const listen = isAddition && onChunk ? afterAnswer(onChunk) : undefined;
        const reply = (await ask(completionPrompt(answer, plan, lang), listen)).trim();
        return applyReply(answer, reply, plan);
      },
    });
  } catch {
    return { answer, outcome: 'kept' }; // no reply came
  }
  const isBetter = debtOf(verdicts) < debtOf(first);
  const isWhole = answerWordCount(candidate) >= KEPT_SHARES[mode] * answerWordCount(answer);
  return candidate !== answer && isBetter && isWhole
    ? { answer: candidate, outcome: 'merged' }
    : { answer, outcome: 'kept' };
}

function applyReply(answer: string, reply: string, plan: CompletionPlan): string {
  const { mode, fixes, missing, thin, premise } = plan;
  const points = { items: [...missing, ...thin], premise: premise !== null };
  const isLong = (text: string) => answerWordCount(text) >= LEAST_WORDS;
  if (mode === 'patch') {
    const patched = applySentenceFixes(answer, reply, fixes);
    const hasMore = (points.items.length > 0 || points.premise) && isLong(patched.rest);
    return hasMore ? mergeCompletion(patched.answer, patched.rest, points) : patched.answer;
  }
  if (!isLong(reply)) return answer;
  return mode === 'rewrite' ? reply : mergeCompletion(answer, reply, points);
}

/** What is added is shown below what stands there already. */
function afterAnswer(onChunk: (text: string) => void): (text: string) => void {
  let isFirst = true;
  return (text) => {
    if (isFirst) onChunk('\n\n');
    isFirst = false;
    onChunk(text);
  };
}

/** How much is wrong with an answer. */
function debtOf(verdicts: readonly JudgeVerdict[]): number {
  const countOf = (remedy: Remedy) =>
    'items' in remedy ? remedy.items.length : 'fixes' in remedy ? remedy.fixes.length : 1;
  return judgeRemedies(verdicts).reduce(
    (sum, remedy) => sum + countOf(remedy) * WEIGHTS[remedy.kind],
    0,
  );
}

function loopVerdictOf(verdicts: readonly JudgeVerdict[]): LoopVerdict {
  const reasons = judgeRemedies(verdicts).map((remedy) =>
    'items' in remedy
      ? `${remedy.kind}:${remedy.items.map(({ id }) => id).join(',')}`
      : remedy.kind,
  );
  return reasons.length === 0 ? { status: 'PASS' } : { status: 'FAIL', reason: reasons.join(';') };
}
