import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { watchTyping } from './typing.ts';

test('whoever comes back from naming a note is not writing in it yet', async () => {
  const name = document.body.appendChild(document.createElement('input'));
  const text = document.body.appendChild(document.createElement('textarea'));
  text.className = 'cm-editor';
  const typingRests = watchTyping();
  const wait = async (field: HTMLElement) => {
    field.focus();
    await userEvent.keyboard('a');
    text.focus();
    const start = performance.now();
    await typingRests();
    return performance.now() - start;
  };
  expect(await wait(name)).toBeLessThan(100);
  expect(await wait(text)).toBeGreaterThan(100);
});
