import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createAskBar } from './ask-bar.ts';

test('a question without an answer is typed over, a begun one goes on', async () => {
  document.body.classList.add('tx-view-scene');
  const asked: string[] = [];
  const bar = createAskBar({ onAsk: (question) => asked.push(question) > 0 });
  onTestFinished(() => {
    bar.destroy();
    document.body.classList.remove('tx-view-scene');
  });
  const field = bar.dom.querySelector('input')!;
  const write = async (keys: string) => {
    await userEvent.keyboard('/');
    await expect.poll(() => document.activeElement).toBe(field);
    await userEvent.keyboard(keys);
  };
  await write('Une page ?{Enter}');
  await write('Pour');
  bar.close();
  await write('quoi ?{Enter}');
  await write('{Enter}');
  expect(asked).toEqual(['Une page ?', 'Pourquoi ?', 'Pourquoi ?']);
});
