// How hard a turn thinks: by its plan, or, when that layer is off, by the agent alone.

import { logDecision } from '#base/page/decision-journal.ts';
import { runAgentLoop } from '../loop/agent-loop.ts';
import type { EffortEvent } from '../loop/events.ts';
import { createToolCalls } from '../loop/tool-calls.ts';
import { type EffortOutcome, type RunnableAttempt, runToolLoop } from '../loop/tool-loop.ts';
import type { AgentLoopHooks, AgentLoopInput, AgentLoopResult } from '../loop/types.ts';
import { chooseEffort } from '../plan/effort.ts';
import { effortDecisionRecord } from '../plan/records.ts';
import type { ThinkingSwitches } from '../plan/switches.ts';
import { isVaultScoped } from '../policy/questions.ts';
import { buildTurnSignals } from '../request/signals.ts';
import { currentTitleMatcher } from '../request/titles.ts';
import type { ChatRoute } from '../routing/route.ts';
import type { ModelCalls } from './model-calls.ts';

export interface Thinking {
  routed: ChatRoute;
  /** Paths of the notes that the user chose. */
  chosen: readonly string[];
  /** A note is to be changed. */
  editIntent: boolean;
  /** An order to the application itself. */
  appRequest: boolean;
  switches: ThinkingSwitches;
  models: ModelCalls;
  onEffort?(event: EffortEvent): void;
}

export type ThinkingResult = AgentLoopResult & { effort?: EffortOutcome };

export async function think(
  input: AgentLoopInput,
  hooks: AgentLoopHooks,
  { routed, chosen, editIntent, appRequest, switches, models, onEffort }: Thinking,
): Promise<ThinkingResult> {
  const runAgent = async (
    changes: Partial<AgentLoopInput>,
    changedHooks: Partial<AgentLoopHooks>,
  ) => ({
    ...(await runAgentLoop({ ...input, ...changes }, { ...hooks, ...changedHooks })),
    remarks: models.remarks(),
  });
  if (!switches.effort) return runAgent({}, {});
  const { lang, question, route, mentions = [], attachments = [] } = input;
  const signals = buildTurnSignals(
    { ...routed, route },
    {
      ...{ lang, mentions: chosen, titles: currentTitleMatcher() },
      ...{ editIntent, appRequest },
      attachmentChars: attachments.reduce((sum, { chars }) => sum + chars, 0),
      webAllowed: input.harness.webAllowed,
      noteFocus: input.noteFocus === true,
    },
  );
  const choice = chooseEffort(signals);
  const callTool = createToolCalls(input.harness, hooks);
  const run = (attempt: RunnableAttempt) => {
    const { maxToolCalls, budgetOk, isFast, isStrong } = attempt;
    return runAgent(attempt.input, {
      ...{ callTool, maxToolCalls, budgetOk },
      answer: (system, user, onChunk) => models.answer(system, user, { onChunk, isFast, isStrong }),
    });
  };
  const turn = {
    ...{ question, lang, choice, signals, route, mentions, chosen },
    vaultScoped: isVaultScoped(question, chosen),
  };
  const result = await runToolLoop(turn, {
    ...{ run, callTool },
    select: models.ask,
    ...(onEffort && { onEffort }),
    shouldStop: () => hooks.shouldStop?.() === true,
    budgetOk: models.budgetOk,
    optionalCallOk: models.fits,
    escalation: switches.escalation ? models : undefined,
  });
  const { words } = signals;
  logDecision(effortDecisionRecord(choice, result.effort, { lang, words, now: Date.now() }));
  return result;
}
