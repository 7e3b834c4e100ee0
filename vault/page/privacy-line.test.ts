import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { VaultChangedPayload } from '#contract/channels/vault.ts';
import { createPrivacyChoice, createPrivacyNotice } from './privacy-line.ts';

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

test('a note that was let go elsewhere is no longer called private', async () => {
  const path = 'Summer.md';
  let text = '---\npublish: false\nmade_from: Paul\n---\nWarm.';
  let tell = (_change: VaultChangedPayload) => {};
  globalThis.orvane = {
    vault: {
      readSafe: async () => text,
      onChanged(listener) {
        tell = listener;
        return () => {};
      },
    },
  };
  const notice = createPrivacyNotice();
  document.body.append(notice.dom);
  onTestFinished(() => {
    notice.dom.remove();
    globalThis.orvane = undefined;
  });
  notice.show([{ path, text }]);
  expect(notice.dom.hidden).toBe(false);

  text = 'Warm.';
  tell({ paths: [path] } as VaultChangedPayload);
  await expect.poll(() => notice.dom.hidden).toBe(true);
});
