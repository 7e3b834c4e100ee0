// Fewer tools for a model to choose among: small ones lose their way in a long list.

import type { Language } from '#contract/texts/languages.ts';
import { type AssistantTool, COMPUTE_TOOLS } from '#features/commands/common/tools.ts';
import { isRunnableAction } from '#features/commands/page/actions/action.ts';
import { searchActions } from '#features/commands/page/actions/search.ts';
import { EFFORT_LEVEL_CAPS, type EffortLevel, type TurnPlan } from '../plan/levels.ts';
import type { TurnSignals } from '../request/signals.ts';

export interface ToolChoice {
  question: string;
  lang: Language;
  signals: TurnSignals;
  level: EffortLevel;
  plan: TurnPlan;
}

/** The tools that fit a request best, as many as its plan allows. */
export function narrowTools(
  offered: readonly AssistantTool[],
  { plan, level, ...request }: ToolChoice,
): AssistantTool[] {
  const isOneChange = plan === 'write-one';
  const isOffered = (name: string) => offered.some((tool) => tool.name === name);
  const wanted = isOneChange ? writeTools(request.signals) : priorityTools(offered, request);
  const counted = wanted.filter((name) => isOffered(name) && !COMPUTE_TOOLS.includes(name));
  const kept = [...new Set(counted)].slice(0, EFFORT_LEVEL_CAPS[level].toolsOffered);
  if (kept.length === 0) return [...offered];
  return offered.filter(({ name }) => kept.includes(name) || COMPUTE_TOOLS.includes(name));
}

function writeTools({ editIntent, writeTools }: TurnSignals): string[] {
  return [...(editIntent ? ['propose_edit'] : []), ...writeTools];
}

function priorityTools(
  offered: readonly AssistantTool[],
  { question, lang, signals }: Pick<ToolChoice, 'question' | 'lang' | 'signals'>,
): string[] {
  const actsInApp = signals.appRequest || offered.some(({ name }) => name === 'run_action');
  return [
    ...(signals.identity ? ['propose_identity'] : []),
    ...writeTools(signals),
    ...(actsInApp ? [...toolsOfActions(question, lang), 'run_action'] : []),
    ...(signals.appRequest ? ['list_actions'] : []),
    'search_vault',
    'read_note',
    ...(signals.recent ? ['list_recent'] : []),
    ...offered.map(({ name }) => name),
  ];
}

/** Some functions of the application have a tool of their own. */
function toolsOfActions(question: string, lang: Language): string[] {
  return searchActions(question, { surface: 'kivo', lang }).flatMap(({ action }) => {
    const tool = isRunnableAction(action) ? action.legacyKivoTool : undefined;
    return tool ? [tool.split(':')[0]!] : [];
  });
}
