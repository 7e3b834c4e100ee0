// How hard a turn thinks: by its plan, or, when that layer is off, by the agent alone.

import { logDecision } from '#base/page/decision-journal.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { completeQuick } from '#features/models/page/complete.ts';
import { runAgentLoop } from '../loop/agent-loop.ts';
import type { PlannedTurn } from '../loop/attempt.ts';
import type { EffortEvent } from '../loop/events.ts';
import { createHistorySummarizer } from '../loop/summary.ts';
import { createToolCalls } from '../loop/tool-calls.ts';
import { type EffortOutcome, type RunnableAttempt, runToolLoop } from '../loop/tool-loop.ts';
import type { AgentLoopHooks, AgentLoopInput, AgentLoopResult } from '../loop/types.ts';
import { buildAnswerContract, readingFocus } from '../plan/contract.ts';
import { chooseEffort } from '../plan/effort.ts';
import { createOneHeadsPredictor } from '../plan/one-heads.ts';
import type { ThinkingSwitches } from '../plan/switches.ts';
import { isVaultScoped } from '../policy/questions.ts';
import type { ChatRoute } from '../request/chat-route.ts';
import { buildTurnSignals, type SignalContext } from '../request/signals.ts';
import { currentTitleMatcher } from '../request/titles.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { ModelCalls } from './model-calls.ts';
import { effortDecisionRecord, oneHeadsShadowRecords } from './records.ts';

export interface Thinking {
  routed: ChatRoute;
  /** Paths of the notes that the user chose. */
  chosen: readonly string[];
  sources: SignalContext['sources'];
  /** A note is to be changed. */
  editIntent: boolean;
  switches: ThinkingSwitches;
  models: ModelCalls;
  onEffort?(event: EffortEvent): void;
}

export type ThinkingResult = AgentLoopResult & { effort?: EffortOutcome };

const guessEffort = createOneHeadsPredictor();

/** One for all conversations: what was summarised once is kept. */
const compactHistory = createHistorySummarizer({
  summarize: async (system, user) => (await completeQuick({ system, user })).text,
});

export async function think(
  input: AgentLoopInput,
  hooks: AgentLoopHooks,
  thinking: Thinking,
): Promise<ThinkingResult> {
  const { switches, models } = thinking;
  const runAgent: RunAgent = async (changes = {}, changedHooks = {}) => {
    const compactThread = switches.decision ? compactHistory : undefined;
    const allHooks = { ...hooks, compactThread, ...changedHooks };
    const structuredDecision = switches.decision;
    const result = await runAgentLoop({ ...input, structuredDecision, ...changes }, allHooks);
    return { ...result, remarks: models.remarks() };
  };
  if (!switches.effort) return runAgent();
  try {
    return await thinkByPlan(planTurn(input, thinking), { input, hooks, thinking, runAgent });
  } catch (error) {
    console.warn('[kivo-effort] fallback: full loop', error);
    return runAgent();
  }
}

type RunAgent = (
  changes?: Partial<AgentLoopInput>,
  changedHooks?: Partial<AgentLoopHooks>,
) => Promise<AgentLoopResult>;

/** What the turn deserves, told from its words alone. */
function planTurn(
  input: AgentLoopInput,
  { routed, chosen, sources, editIntent, switches }: Thinking,
): PlannedTurn {
  const { lang, question, sought, route, mentions = [], attachments = [], harness } = input;
  const { noteFocus = false, appRequest = false } = input;
  const titles = currentTitleMatcher();
  const signals = buildTurnSignals(
    { ...routed, route },
    {
      lang,
      titles,
      editIntent,
      appRequest,
      mentions: chosen,
      sources,
      attachmentChars: attachments.reduce((sum, { chars }) => sum + chars, 0),
      webAllowed: harness.webAllowed,
      noteFocus,
    },
  );
  const choice = chooseEffort(signals);
  const contract = switches.contracts
    ? buildAnswerContract({ question, lang, signals, titles, choice })
    : null;
  return {
    question,
    sought,
    lang,
    choice,
    signals,
    route,
    mentions,
    chosen,
    vaultScoped: isVaultScoped(question, chosen),
    ...(contract && { contract }),
  };
}

async function thinkByPlan(
  turn: PlannedTurn,
  {
    input,
    hooks,
    thinking: { switches, models, onEffort },
    runAgent,
  }: { input: AgentLoopInput; hooks: AgentLoopHooks; thinking: Thinking; runAgent: RunAgent },
): Promise<ThinkingResult> {
  const tools = switches.evidence ? withReading(hooks.tools, turn) : hooks.tools;
  const callTool = createToolCalls(input.harness, { ...hooks, tools });
  const run = ({ input, maxToolCalls, budgetOk, isFast, isStrong }: RunnableAttempt) =>
    runAgent(input, {
      tools,
      callTool,
      maxToolCalls,
      budgetOk,
      optionalCallOk: () => models.fits('repair'),
      answer: (system, user, onChunk) => models.answer(system, user, { onChunk, isFast, isStrong }),
    });
  const guess = guessEffort(turn.question);
  const result = await runToolLoop(turn, {
    run,
    callTool,
    select: models.ask,
    ...(onEffort && { onEffort }),
    ...(hooks.onChunk && { onChunk: hooks.onChunk }),
    shouldStop: () => hooks.shouldStop?.() === true,
    budgetOk: models.budgetOk,
    optionalCallOk: models.fits,
    escalation: switches.escalation ? models : undefined,
  });
  const { lang, choice, signals, question } = turn;
  const details = { lang, words: signals.words, now: Date.now() };
  logDecision(effortDecisionRecord(choice, result.effort, details));
  void guess.then((prediction) => {
    if (!prediction) return;
    const records = oneHeadsShadowRecords(prediction, result.effort, {
      ...details,
      text: question,
    });
    records.forEach(logDecision);
  });
  return result;
}

/** Notes are read for what the answer has to treat. */
function withReading(tools: ToolSet, turn: PlannedTurn): ToolSet {
  const { question, sought: [sought = question] = [], lang, contract } = turn;
  const readFiche = async (path: string) => (await getOrvane()?.fiche?.get?.(path)) ?? null;
  const focus = readingFocus(sought, contract);
  return { ...tools, reading: { focus, lang, readFiche, shown: new Map() } };
}
