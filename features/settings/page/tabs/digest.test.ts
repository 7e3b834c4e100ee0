import { expect, onTestFinished, test, vi } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { setLanguage } from '#base/page/i18n.ts';
import {
  type DigestConfig,
  defaultDigestConfig,
} from '#features/extraction/common/digest-config.ts';
import { openTestPanel } from '../test-panel.ts';

async function openTab(readConfig: () => Promise<DigestConfig>) {
  setLanguage('en');
  const writeConfig = vi.fn(async (_config: DigestConfig) => ({ ok: true, truncated: false }));
  globalThis.orvane = { digest: { readConfig, writeConfig } } as unknown as typeof orvane;
  const { tab, close } = await openTestPanel(defaultSettings());
  onTestFinished(close);
  const [save, generate] = tab('digest').querySelectorAll<HTMLButtonElement>('.set-buttons button');
  const [prompt, searches] = tab('digest').querySelectorAll('textarea');
  return { writeConfig, save: save!, generate: generate!, prompt: prompt!, searches: searches! };
}

test('wishes that could not be read are never written over', async () => {
  const { save, generate } = await openTab(() => Promise.reject(new Error('disk')));
  await expect.poll(() => document.querySelector('.set-status')!.textContent).toMatch(/^✗ /);
  expect([save.disabled, generate.disabled]).toEqual([true, true]);
});

test('the page is made of the wishes that were just kept', async () => {
  const kept = { ...defaultDigestConfig(), mode: 'both', prompt: 'Résume' } as const;
  const { writeConfig, generate, prompt, searches } = await openTab(async () => kept);
  await expect.poll(() => prompt.value).toBe('Résume');
  searches.value = 'https://a.test/rss, 12';
  const made = vi.fn();
  onTestFinished(eventBus.on('digest:ready', made));
  generate.click();
  await expect.poll(() => made.mock.calls.length).toBe(1);
  const wanted = { ...kept, searches: [{ query: 'https://a.test/rss', limit: 12 }] };
  expect(writeConfig.mock.calls.map(([config]) => config)).toEqual([wanted]);
});
