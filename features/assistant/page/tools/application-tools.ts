// The tools by which a model uses the application's own functions.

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
