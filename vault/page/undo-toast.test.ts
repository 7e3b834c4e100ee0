import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { showUndoToast } from './undo-toast.ts';

test('Ctrl+Z takes back the newest change first, and leaves a text alone', async () => {
  const undone: string[] = [];
  for (const message of ['moved', 'deleted'])
    showUndoToast({ message, undo: async () => undone.push(message) });

  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(undone).toEqual([]);

  field.remove();
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(undone).toEqual(['deleted']);
  await userEvent.keyboard('{Control>}zz{/Control}');
  expect(undone).toEqual(['deleted', 'moved']);
});
