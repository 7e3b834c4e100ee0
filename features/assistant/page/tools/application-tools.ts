// The tools by which a model uses the application's own functions.

import { PANEL_ACTION_IDS } from '#features/commands/page/actions/catalogue.ts';
import { refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';

export async function listActions({ values, tools }: ToolRun): Promise<ToolAnswer> {
  const observation = tools.listActions?.(textOf(values, 'query')) ?? '';
  return { status: 'ok', observation };
}

export async function runAction({
  values,
  written,
  tools,
}: Pick<ToolRun, 'values' | 'written' | 'tools'>): Promise<ToolAnswer> {
  // Models also write what an action takes beside its id.
  const { id: _id, params: _params, ...beside } = written;
  const besideText = Object.keys(beside).length > 0 ? JSON.stringify(beside) : '';
  const params = textOf(values, 'params') || besideText;
  const result = await tools.runAction?.(textOf(values, 'id'), params);
  if (!result) refuse('unavailable:run_action');
  if (result.status === 'error') refuse(result.error);
  const { observation } = result;
  return result.status === 'pending'
    ? { status: 'confirm', observation, pending: result.pending }
    : { status: 'nav', observation, display: result.display };
}

/** The older way to some of the application's functions. */
export async function openPanel({ values, tools }: ToolRun): Promise<ToolAnswer> {
  const panel = textOf(values, 'panel').toLowerCase();
  const names = tools.panels?.() ?? [];
  if (!names.includes(panel)) {
    refuse(`invalid_params:open_panel — « ${panel} » inconnu ; valeurs : ${names.join(', ')}`);
  }
  const answer = await runAction({ values: { id: PANEL_ACTION_IDS[panel] }, written: {}, tools });
  return answer.status === 'nav'
    ? { ...answer, observation: `Panneau ouvert : ${panel}.` }
    : answer;
}
