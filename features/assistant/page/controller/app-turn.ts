// What a turn does before it looks for an answer: orders and questions to the application need no
// notes, and some of them no model.

import type { Language } from '#contract/texts/languages.ts';
import type { PermissionHarness } from '#vault/common/registry/permissions.ts';
import { summarizeAppSteps } from '../loop/app-summary.ts';
import { answerAppQuestion, type Release, routeAppRequest } from '../request/app-guide.ts';
import { isKnownMissing } from '../request/app-request.ts';
import { matchReflexCommand, orderOnNote } from '../request/reflex.ts';
import { currentTitleMatcher } from '../request/titles.ts';
import { executeToolCall } from '../tools/executor.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { ChatTurnHandlers, QuestionResult } from './types.ts';

/** What waits for a yes ends with the conversation. */
export const APP_ACTION_SCOPE = 'kivo-chat';

export interface AppTurn {
  lang: Language;
  tools: ToolSet;
  handlers: ChatTurnHandlers;
  releases: readonly Release[];
  /** Short orders are done at once. */
  hasReflexes: boolean;
  complete(system: string, user: string): Promise<string>;
}

export type AppRequestTaken =
  | { answer: QuestionResult }
  /** The model goes on, with these functions if any fit. */
  | {
      isOrder: boolean;
      /** Where nothing is done for it, there is no such function. */
      isCertain?: boolean;
      actions: { catalog: string } | undefined;
      /** One of them does better what sounds like a request for a page. */
      supersedesPage?: boolean;
    };

const NOTHING_ALLOWED: PermissionHarness = {
  vaultRoot: '',
  approvedWrites: [],
  sandbox: false,
  webAllowed: false,
};

export async function takeAppRequest(question: string, turn: AppTurn): Promise<AppRequestTaken> {
  const { lang, handlers, complete, releases } = turn;
  const done = turn.hasReflexes ? await runReflex(question, turn) : null;
  if (done !== null) return { answer: answered(done, handlers) };
  const order = orderOnNote(question, { lang, noteTitles: currentTitleMatcher() });
  const route = routeAppRequest(order ?? question, lang);
  if (route.kind === 'agent') {
    const { catalog, forceVault, isCertain, supersedesPage } = route;
    const actions = catalog === null ? undefined : { catalog };
    return { isOrder: forceVault, isCertain, actions, supersedesPage };
  }
  const { answer, missing } = await answerAppQuestion(
    route.turn,
    question,
    lang,
    complete,
    releases,
  );
  // "La fonction du foie" is no function of the application: the notes may know of it.
  if (missing && !isKnownMissing(route.turn)) return { isOrder: false, actions: undefined };
  return {
    answer: { ...answered(answer, handlers), ...(missing && { appGuideMissing: true }) },
  };
}

/** What was done, in words; null when it needs more thought. */
async function runReflex(
  question: string,
  { lang, tools, handlers: { onEvent } }: AppTurn,
): Promise<string | null> {
  const command = matchReflexCommand(question, { lang, noteTitles: currentTitleMatcher() });
  if (!command) return null;
  const { call } = command;
  onEvent?.({ type: 'tool-call', index: 0, call });
  const outcome = await executeToolCall(call, NOTHING_ALLOWED, tools);
  onEvent?.({ type: 'tool-outcome', index: 0, call, outcome });
  if (outcome.status !== 'nav') return null;
  return summarizeAppSteps([{ call, outcome }], question, lang) ?? outcome.observation;
}

function answered(answer: string, { onEvent, onChunk }: ChatTurnHandlers): QuestionResult {
  onEvent?.({ type: 'answer-start' });
  onChunk?.(answer);
  return { kind: 'question', answer, sources: [], stopped: false };
}
