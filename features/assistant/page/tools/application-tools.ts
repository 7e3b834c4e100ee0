// The tools by which a model uses the application's own functions.

import { PANEL_ACTION_IDS } from '#features/commands/page/actions/catalogue.ts';
import { refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';

export async function listActions({ values, tools }: ToolRun): Promise<ToolAnswer> {
  const observation = tools.listActions?.(textOf(values, 'query')) ?? '';
  return { status: 'ok', observation };
}

export async function runAction({ values, tools }: ToolRun): Promise<ToolAnswer> {
  const result = await tools.runAction?.(textOf(values, 'id'), textOf(values, 'params'));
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
  return runAction({ values: { id: PANEL_ACTION_IDS[panel] }, tools, id: '' });
}
