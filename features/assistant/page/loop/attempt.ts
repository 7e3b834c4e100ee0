// What the agent is given for one attempt at an answer, by how hard it is to think.

import type { Language } from '#contract/texts/languages.ts';
import { type AssistantTool, COMPUTE_TOOLS } from '#features/commands/common/tools.ts';
import { kivoText } from '../kivo-text.ts';
import { type AnswerContract, completionBudget } from '../plan/contract.ts';
import type { EffortChoice } from '../plan/effort.ts';
import { EFFORT_LEVEL_CAPS, type EffortLevel, type TurnPlan } from '../plan/levels.ts';
import type { TurnSignals } from '../request/signals.ts';
import { needsComputeTools } from '../tools/compute-cues.ts';
import { compareTemplate, type Pair } from './compare-template.ts';
import { narrowTools } from './narrow-tools.ts';
import type { AgentLoopInput, AgentStep, Mention } from './types.ts';

export interface PlannedTurn {
  question: string;
  /** As in the agent's input. */
  sought?: readonly string[] | undefined;
  lang: Language;
  choice: EffortChoice;
  signals: TurnSignals;
  route: AgentLoopInput['route'];
  mentions: readonly Mention[];
  /** Paths of the notes that the user chose, among the mentions. */
  chosen: readonly string[];
  /** The answer has to come from the notes. */
  vaultScoped: boolean;
  contract?: AnswerContract | undefined;
}

export interface Attempt {
  /** What changes in the agent's input. */
  input: Partial<AgentLoopInput>;
  maxToolCalls: number;
  /** Answers without thinking first. */
  isFast: boolean;
}

export interface Progress {
  level: EffortLevel;
  plan: TurnPlan;
  carry: readonly AgentStep[];
  /** The names of two notes that are compared. */
  compared?: Pair | undefined;
  /** A model has chosen among what was found. */
  selected: boolean;
  /** A turn without material would get another try. */
  canClimb: boolean;
}

/** Reasons for which the notes have to be searched thoroughly. */
const RETRIEVAL_REASONS =
  /^(?:synthesis|relation-ideas|sub-requests|notes-cited|wide-scope|cross-note|compare-many|attachments|big-request|slash-profond)/;

export function planAttempt(turn: PlannedTurn, progress: Progress): Attempt {
  const { input, ...attempt } = attemptByPlan(turn, progress);
  const completionCalls = completionBudget(progress.level) - Number(progress.selected);
  const subjects = turn.signals.designated.flatMap(({ path }) => path ?? []);
  return { ...attempt, input: { ...input, subjects, contract: turn.contract, completionCalls } };
}

function attemptByPlan(turn: PlannedTurn, progress: Progress): Attempt {
  const { signals, vaultScoped } = turn;
  const { level, plan, carry } = progress;
  const { toolCalls } = EFFORT_LEVEL_CAPS[level];
  const carried = carry.length > 0 ? { carry } : {};
  const chosenOnly = { mentions: givenMentions(turn) };
  const narrowed: Partial<AgentLoopInput> = {
    narrowTools: (offered) => narrowTools(offered, { ...turn, level, plan }),
  };
  switch (plan) {
    case 'direct': {
      const { maxToolCalls, input } = computing(turn);
      return { input: { ...input, ...carried }, maxToolCalls, isFast: !signals.judgment };
    }
    case 'write-one':
      return {
        input: { ...carried, ...chosenOnly, ...narrowed },
        maxToolCalls: toolCalls,
        isFast: true,
      };
    case 'lookup': {
      const hasRead = carry.some(
        ({ call, outcome }) => call.tool === 'read_note' && outcome.status === 'ok',
      );
      const isAdvice = signals.judgment;
      const onTopic = isAdvice && !vaultScoped && hasRead;
      const answerTrailer = onTopic ? kivoText(turn.lang, 'kivoPlan.judgment.onTopic') : undefined;
      const { maxToolCalls, input } = computing(turn);
      return {
        input: { ...input, ...intoVault(turn), ...carried, answerTrailer },
        maxToolCalls,
        isFast: !isAdvice,
      };
    }
    case 'recent':
      return { input: { ...intoVault(turn), ...carried }, maxToolCalls: 0, isFast: true };
    case 'definition':
    case 'summarize':
    case 'compare': {
      const { compared } = progress;
      const answerTrailer = compared && compareTemplate(turn.lang, compared);
      const input = { ...intoVault(turn), ...carried, ...chosenOnly, answerTrailer };
      return { input, maxToolCalls: 0, isFast: true };
    }
    default:
      return {
        input: {
          ...carried,
          ...(plan === 'short-loop' && narrowed),
          ...retrieval(turn, progress),
        },
        maxToolCalls: toolCalls,
        isFast: false,
      };
  }
}

/** The notes that the user chose, and the one that the conversation is held on. */
export function givenMentions({ mentions, chosen }: PlannedTurn): Mention[] {
  return mentions.filter(({ path, isSubject }) => isSubject || chosen.includes(path));
}

/** How thoroughly a loop searches the notes before its answer. */
function retrieval(turn: PlannedTurn, { level, carry, canClimb }: Progress) {
  const { signals, choice, vaultScoped, route } = turn;
  const { deep, appRequest, identity, editIntent, vaultMarker, pluralVault } = signals;
  const isRead = route !== 'create' && !appRequest && !identity && !editIntent;
  const needsNotes =
    isRead && (RETRIEVAL_REASONS.test(choice.reason) || carry.length > 0 || vaultScoped);
  const namesNotes = vaultMarker || pluralVault || signals.designated.length > 0;
  return {
    ...((needsNotes || deep || appRequest) && intoVault(turn)),
    ...(needsNotes && {
      minReads: EFFORT_LEVEL_CAPS[level].minReads,
      ensureRetrieval: true,
      requireMaterial: canClimb,
    }),
    ...(route === 'create' && !editIntent && { ensureRetrieval: namesNotes }),
  };
}

/** Models guess at sums, and do not know the day: one call is theirs where these are asked for. */
function computing({ question }: PlannedTurn): Pick<Attempt, 'input' | 'maxToolCalls'> {
  if (!needsComputeTools(question)) return { input: {}, maxToolCalls: 0 };
  const narrowTools = (offered: readonly AssistantTool[]) =>
    offered.filter(({ name }) => COMPUTE_TOOLS.includes(name));
  return { input: { narrowTools }, maxToolCalls: 1 };
}

function intoVault({ route }: PlannedTurn): Partial<AgentLoopInput> {
  return route === 'chat' ? { route: 'vault', vaultBridge: false } : {};
}
