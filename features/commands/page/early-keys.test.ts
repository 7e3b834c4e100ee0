import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { answerEarlyCommandBarKeys } from './early-keys.ts';

test.each([
  ['its keys, twice as nothing is to be seen yet', '{Control>}kk{/Control}tea', 1],
  ['a change of mind', '{Control>}k{/Control}tea{Escape}', 0],
  ['another try', '{Control>}k{/Control}{Escape}{Control>}k{/Control}', 1],
  ['a word without the keys', 'garden', 0],
])('the command bar opens after the start for %s', async (_case, keys, times) => {
  const open = vi.fn();
  const offer = answerEarlyCommandBarKeys();
  await userEvent.keyboard(keys);
  offer({ open });
  await userEvent.keyboard('{Control>}k{/Control}'); // from now on the bar's own
  expect(open).toHaveBeenCalledTimes(times);
});
