import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { askToConfirm } from './confirm-dialog.ts';

test('a double click says yes to one question, and not to the next in its place', async () => {
  const question = { title: 'Move it to the bin?', body: '', okLabel: 'Yes' };
  const next = askToConfirm(question).then(() => askToConfirm(question));
  await userEvent.dblClick(document.querySelector('dialog[open] .btn-danger')!);
  await userEvent.keyboard('{Escape}');
  expect(await next).toBe(false);
});
