// A turn by its plan: it looks up what is needed, answers, and thinks harder where that was not
// enough.

import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { linkNameOf } from '#vault/page/link-names.ts';
import { kivoText } from '../kivo-text.ts';
import { type ClarifyRequest, clarifyText } from '../plan/clarify.ts';
import { announcedSeconds } from '../plan/contract.ts';
import { EFFORT_LEVEL_CAPS, type EffortLevel, effortIndex, type TurnPlan } from '../plan/levels.ts';
import { type Attempt, givenMentions, type PlannedTurn, planAttempt } from './attempt.ts';
import { isWholeMention } from './budget.ts';
import { compareTemplateKept, type Pair } from './compare-template.ts';
import { NO_MATERIAL } from './decisions.ts';
import {
  type AnswerDefect,
  answerDefects,
  answerWeight,
  FAST_DEFECTS,
  NO_FAULTS,
} from './defects.ts';
import { createClimb, type Escalation } from './escalation.ts';
import type { EffortEvent } from './events.ts';
import { executePlan, looksFirst } from './plan-calls.ts';
import { joinBlocks } from './prompt-rules.ts';
import type { CallTool } from './tool-calls.ts';
import type { AgentLoopResult, AgentStep } from './types.ts';

export interface ToolLoopHooks {
  /** One run of the agent. */
  run(attempt: RunnableAttempt): Promise<AgentLoopResult>;
  callTool: CallTool;
  /** One short reply of a model. */
  select(system: string, user: string): Promise<string>;
  onEffort?(event: EffortEvent): void;
  onChunk?(text: string): void;
  shouldStop(): boolean;
  /** False once no more may be spent. */
  budgetOk(): boolean;
  /** Whether one more call fits that the turn could do without. */
  optionalCallOk(kind: 'retry' | 'strong'): boolean;
  /** Absent when answers with faults are left as they are. */
  escalation?: { hasStrongModel(): boolean } | undefined;
  now?(): number;
}

export interface RunnableAttempt extends Attempt {
  budgetOk(): boolean;
  /** Asks the strongest model there is, and shows nothing before its answer is whole. */
  isStrong?: boolean;
}

/** What a turn took. */
export interface EffortOutcome {
  level: EffortLevel;
  plan: TurnPlan;
  escalations: readonly Escalation[];
  reanswered: boolean;
  isFast: boolean;
  timedOut: boolean;
  defects: readonly AnswerDefect[];
  /** Nothing was wrong with the answer. */
  passed: boolean;
}

export type PlannedResult = AgentLoopResult & { effort: EffortOutcome };

export async function runToolLoop(turn: PlannedTurn, hooks: ToolLoopHooks): Promise<PlannedResult> {
  const { choice, signals, question, lang } = turn;
  const { callTool, onEffort, shouldStop, optionalCallOk, now = () => performance.now() } = hooks;
  const given = new Set(
    givenMentions(turn)
      .filter(isWholeMention)
      .map(({ path }) => path),
  );
  const effort = createClimb(choice, { ...hooks, now });
  const { canGoOn, climb } = effort;
  let carry: readonly AgentStep[] = [];
  let reanswered = false;
  let hasTriedStrong = false;
  /** Stands when thinking harder brings no answer. */
  let earlier: AgentLoopResult | undefined;

  if (turn.contract?.clarify) return askBack(turn.contract.clarify);
  const eta = turn.contract && announcedSeconds(turn.contract, choice.level);
  const announce = eta !== undefined || effortIndex(choice.level) >= effortIndex('E4');
  onEffort?.({ type: 'level', announce, ...(eta !== undefined && { eta }) });
  for (;;) {
    effort.start();
    const { level, plan } = effort.state();
    let compared: Pair | undefined;
    let selected = false;
    if (looksFirst(plan, choice)) {
      const found = await executePlan(plan, {
        question,
        sought: turn.sought ?? [question],
        signals,
        given,
        callTool,
        vaultScoped: turn.vaultScoped,
        select: canGoOn() ? hooks.select : undefined,
      });
      carry = [...carry, ...found.steps];
      selected = found.selected;
      if (found.signal && climb(found.signal)) continue;
      const [a, b] = found.targets;
      if (plan === 'compare' && a && b) compared = [linkNameOf(a), linkNameOf(b)];
    }

    const canClimb = effort.couldClimb('no-material');
    const attempt = planAttempt(turn, { level, plan, carry, compared, selected, canClimb });
    const isKept = ({ answer }: AgentLoopResult) =>
      compared === undefined || compareTemplateKept(answer, lang, compared);
    const defectsOf = (result: AgentLoopResult) => answerDefects(result, isKept(result));
    const weightOf = (result: AgentLoopResult) => answerWeight(result, isKept(result));

    let result = await run(attempt);
    if (earlier && result.failure !== undefined) result = earlier;
    if (result.degraded === NO_MATERIAL) {
      carry = reusableSteps(result);
      if (climb('no-material')) continue;
      result = await run(again(attempt, carry)); // better an answer without notes than none
    }
    if (plan === 'write-one' && hasFailedToWrite(result)) {
      if (climb('write-failed')) {
        carry = result.steps.filter((step) => isReusable(step) || isRefusedWrite(step)); // told why
        continue;
      }
    }

    let defects = defectsOf(result);
    const isWorthRetry =
      attempt.isFast && plan !== 'write-one' && !selected && !result.checks?.completed;
    if (isWorthRetry && defects.some(isFastDefect) && canGoOn() && optionalCallOk('retry')) {
      reanswered = true;
      onEffort?.({ type: 'reanswer' });
      const second = await run(again(attempt, result.steps));
      if (weightOf(second) <= weightOf(result)) result = second;
      defects = defectsOf(result);
    }

    if (hooks.escalation && defects.length > 0 && !shouldStop()) {
      const stronger = await askStrongModel(attempt, result, defects);
      if (stronger && weightOf(stronger) <= weightOf(result)) result = stronger;
      else if (!stronger && optionalCallOk('retry') && climb('check-failed')) {
        carry = reusableSteps(result);
        earlier = result;
        continue;
      }
      defects = defectsOf(result);
      if (defects.length > 0) result = { ...result, answer: honestAnswer(result, defects, lang) };
    }
    return { ...result, effort: outcomeOf(result, attempt, defects) };
  }

  function askBack(clarify: ClarifyRequest): PlannedResult {
    const answer = clarifyText(clarify);
    hooks.onChunk?.(answer);
    const result = { answer, clarify, steps: [], sources: [], stopped: false, proposals: [] };
    const attempt = { input: {}, maxToolCalls: 0, isFast: true };
    return { ...result, effort: outcomeOf(result, attempt, []) };
  }

  async function run(attempt: Attempt): Promise<AgentLoopResult> {
    const result = await hooks.run({ ...attempt, budgetOk: effort.canSpend });
    const isOnlyLate = effort.state().timedOut && result.degraded === 'budget' && hooks.budgetOk();
    return isOnlyLate ? withoutRemark(result) : result;
  }

  /** Undefined when there is no such model, or no answer from it. */
  async function askStrongModel(
    attempt: Attempt,
    { steps, checks = NO_FAULTS }: AgentLoopResult,
    defects: readonly AnswerDefect[],
  ): Promise<AgentLoopResult | undefined> {
    const isOffered = !hasTriedStrong && hooks.escalation?.hasStrongModel();
    if (!isOffered || !hooks.budgetOk() || !optionalCallOk('strong')) return undefined;
    hasTriedStrong = true;
    onEffort?.({ type: 'strong' });
    const items = checks.missing.join(', ');
    const answerTrailer = joinBlocks([
      attempt.input.answerTrailer,
      kivoText(lang, 'kivoPlan.strong.careful'),
      defects.includes('coverage') && items && kivoText(lang, 'kivoPlan.strong.cover', { items }),
    ]);
    const { input, ...retry } = again(attempt, steps);
    const since = now();
    const isInTime = () => now() - since <= EFFORT_LEVEL_CAPS.E5.timeoutMs;
    const result = await hooks.run({
      ...retry,
      isStrong: true,
      input: { ...input, answerTrailer },
      budgetOk: () => hooks.budgetOk() && isInTime(),
    });
    const { answer, stopped, degraded } = result;
    return answer.trim() && !stopped && degraded === undefined ? result : undefined;
  }

  function outcomeOf(
    { answer, proposals, stopped, degraded }: AgentLoopResult,
    { isFast }: Attempt,
    defects: readonly AnswerDefect[],
  ): EffortOutcome {
    const hasResult = answer.trim() !== '' || proposals.length > 0;
    const passed = hasResult && defects.length === 0 && !stopped && degraded === undefined;
    return { ...effort.state(), reanswered, isFast, defects, passed };
  }
}

/** Says at the end what could not be checked, or was not found. */
function honestAnswer(
  { answer, sources, checks = NO_FAULTS }: AgentLoopResult,
  defects: readonly AnswerDefect[],
  lang: Language,
): string {
  const found = sources.map(basenameTitle); // read, if not spoken of
  const missing = checks.missing.filter((label) => !found.includes(label));
  const items = defects.includes('coverage') ? missing.join(', ') : '';
  const remark = items ? 'missing' : answer.includes('⚠') ? 'citations' : 'generic';
  return `${answer.trimEnd()}\n\n${translateIn(lang, `kivoPlan.honest.${remark}`, { items })}`;
}

/** The same attempt without another look into the notes, and with more thought. */
function again({ input }: Attempt, carry: readonly AgentStep[]): Attempt {
  return {
    input: { ...input, carry, requireMaterial: false, completionCalls: 0 },
    maxToolCalls: 0,
    isFast: false,
  };
}

function isFastDefect(defect: AnswerDefect): boolean {
  return FAST_DEFECTS.includes(defect);
}

/** What tools have brought, without their failures and what was only told to the model. */
function reusableSteps({ steps }: AgentLoopResult): AgentStep[] {
  return steps.filter(isReusable);
}

function isReusable({ call, outcome }: AgentStep): boolean {
  return !call.tool.startsWith('(') && outcome.status !== 'error';
}

function isRefusedWrite({ call, outcome }: AgentStep): boolean {
  return call.tool.startsWith('propose_') && outcome.status === 'error';
}

function hasFailedToWrite({
  steps,
  proposals,
  pendingAction,
  degraded,
  stopped,
}: AgentLoopResult): boolean {
  if (proposals.length > 0 || pendingAction || stopped) return false;
  // A model that looks once more at what it was given has spent its only call.
  const isWasted = steps.at(-1)?.outcome.status === 'error';
  return degraded === 'unparsed' || isWasted || steps.some(isRefusedWrite);
}

function withoutRemark({ degraded: _remark, ...result }: AgentLoopResult): AgentLoopResult {
  return result;
}
