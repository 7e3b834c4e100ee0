import { beforeAll, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { installSelectAll } from './select-all.ts';

beforeAll(installSelectAll);

test('all of a text is what scrolls with the place that one was in', async () => {
  document.body.innerHTML = `
    <nav>rail</nav><div style="overflow: auto"><p id="text">one</p><p>two</p></div><input value="abc">`;
  const selected = () => getSelection()!.toString().replace(/\s+/g, ' ');
  getSelection()!.removeAllRanges();
  await userEvent.keyboard('{Control>}a{/Control}');
  expect(selected()).toBe('');
  await userEvent.click(document.getElementById('text')!);
  await userEvent.keyboard('{Control>}a{/Control}');
  expect(selected()).toBe('one two');
  const field = document.querySelector('input')!;
  await userEvent.click(field);
  await userEvent.keyboard('{Control>}a{/Control}');
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 3]);
});
