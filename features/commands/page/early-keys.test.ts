import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { holdCommandBarKeys } from './early-keys.ts';

test.each([
  ['the keys of the bar and a word', '{Control>}k{/Control}gardem{Backspace}n', ['garden']],
  ['the keys again, as nothing is to be seen yet', '{Control>}kk{/Control}tea', ['tea']],
  ['a word without the keys', 'garden', []],
  ['a change of mind', '{Control>}k{/Control}tea{Escape}', []],
])('%s, pressed during the start', async (_case, keys, opened) => {
  const openBar = vi.fn();
  const handOver = holdCommandBarKeys();
  await userEvent.keyboard(keys);
  handOver(openBar);
  await userEvent.keyboard('{Control>}k{/Control}'); // from now on the bar's own
  expect(openBar.mock.calls.flat()).toEqual(opened);
  expect(document.activeElement).toBe(document.body);
});
