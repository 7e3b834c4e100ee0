// What a turn did in the application, in a line: nobody asks a model to describe what just happened.

import { translate } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { findAction, PANEL_ACTION_IDS } from '#features/commands/page/actions/catalogue.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { missingFunctionAnswer } from '../request/app-guide.ts';
import type { AgentStep } from './types.ts';

/** Null when the turn also did something else: the model then answers. */
export function summarizeAppSteps(
  steps: readonly AgentStep[],
  question: string,
  language: Language,
): string | null {
  const readable = steps.filter(({ call }) => call.tool !== '(illisible)');
  if (readable.length === 0) return question ? missingFunctionAnswer(question, language) : null;
  const texts = new Set<string>();
  let listed: string | undefined;
  let hasFoundNotes = false;
  for (const step of readable) {
    const { call, outcome } = step;
    const isDone = outcome.status === 'ok';
    if (isDone && call.tool === 'list_actions') listed = String(call.params.query ?? '');
    if (isDone && outcome.sources?.length) hasFoundNotes = true;
    if (isDone && ['list_actions', 'search_vault'].includes(call.tool)) continue;
    const text = actionStepText(step);
    if (text === null) return null;
    texts.add(text);
  }
  if (texts.size > 0) return [...texts].join('\n');
  return listed === undefined || hasFoundNotes ? null : missingFunctionAnswer(listed, language);
}

function actionStepText({ call, outcome }: Pick<AgentStep, 'call' | 'outcome'>): string | null {
  if (outcome.status === 'confirm') {
    return translate('actions.request.confirm', { title: outcome.pending.title });
  }
  if (outcome.status !== 'nav') return null;
  const { path, panel } = call.params;
  if (call.tool === 'run_action') return outcome.display ?? null;
  if (call.tool === 'open_note') {
    return translate('actions.done.noteOpenedNamed', { title: basenameTitle(String(path)) });
  }
  if (call.tool === 'open_graph') return opened('map.open');
  return call.tool === 'open_panel' ? opened(PANEL_ACTION_IDS[String(panel).toLowerCase()]) : null;
}

function opened(id: string | undefined): string | null {
  const action = findAction(id);
  return action && translate('actions.done.opened', { title: translate(action.titleKey) });
}
