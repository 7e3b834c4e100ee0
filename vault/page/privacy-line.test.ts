import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createPrivacyChoice } from './privacy-line.ts';

test('one click lets a note be published that would stay private', async () => {
  const texts: Record<string, string> = { 'Journal/Paul.md': 'Er geht.', 'Tee.md': 'Grün.' };
  globalThis.orvane = { vault: { readSafe: async (path) => texts[path] ?? null } };
  const choice = createPrivacyChoice();
  document.body.append(choice.dom);
  onTestFinished(() => {
    choice.dom.remove();
    globalThis.orvane = undefined;
  });

  await choice.update(['Tee.md']);
  expect(choice.dom.hidden).toBe(true);
  expect(choice.madeFrom()).toEqual(['Tee.md']);

  const mixed = ['Tee.md', 'Journal/Paul.md'];
  await choice.update(mixed);
  expect(choice.dom.querySelector('.privacy-line-text')?.textContent).toContain('Paul');
  expect(choice.madeFrom()).toEqual(mixed);
  const button = choice.dom.querySelector('button')!;
  await userEvent.click(button);
  expect(choice.madeFrom()).toEqual([]);
  await userEvent.click(button);
  expect(choice.madeFrom()).toEqual(mixed);
});
