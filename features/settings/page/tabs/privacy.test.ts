import { expect, onTestFinished, test } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { applyAppearanceFromSettings } from '#base/page/appearance.ts';
import { currentLanguage, setLanguage } from '#base/page/i18n.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { catalogSettingsModels } from '#features/models/common/catalog.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { openTestPanel } from '../test-panel.ts';

test('Kivo forgets the choices of its user only after a yes, and says when it could not', async () => {
  setLanguage('en');
  writeStoredString('DECISION_JOURNAL', '[]');
  const asked: WriteContext[] = [];
  let proposals = 3;
  globalThis.orvane = {
    proposalJournal: {
      stats: async () => ({ ok: true, events: 4, proposals, bytes: 9, devices: 1 }),
      clear: async (context) => {
        asked.push(context);
        if (asked.length === 1) return { ok: false, error: 'DISK_FULL' };
        proposals = 0;
        return { ok: true, removed: 0 };
      },
    },
  };
  const { tab, close } = await openTestPanel(defaultSettings(catalogSettingsModels('2026-12-01')));
  onTestFinished(close);
  const row = tab('privacy').querySelector<HTMLElement>('[data-proposal-journal]')!;
  const status = () => document.querySelector('.set-status')!.textContent;
  const answer = async (button: string) => {
    row.querySelector('button')!.click();
    document.querySelector<HTMLElement>(`.np-confirm .${button}`)!.click();
    await expect.poll(() => document.querySelector('.np-confirm')).toBeNull();
  };
  row.scrollIntoView();
  await expect.poll(() => row.textContent).toContain('3 proposal(s) remembered');

  await answer('btn-secondary');
  await answer('btn-danger');
  await expect.poll(status).toContain('could not be reset');
  expect([asked.length, readStoredString('DECISION_JOURNAL')]).toEqual([1, '[]']);

  await answer('btn-danger');
  await expect.poll(() => row.textContent).toContain('No choice recorded yet');
  expect(readStoredString('DECISION_JOURNAL')).toBeNull();
  expect(asked[1]).toMatchObject({ actor: 'user', confirmed: true });
});

test('a reset takes back what the page remembers: colours, letters and language', async () => {
  setLanguage('en');
  applyAppearanceFromSettings({ accent: '#e8a347', fontFamily: 'inter' });
  writeStoredString('NOTE_FULL_WIDTH', '1');
  const { tab, close } = await openTestPanel(defaultSettings(), { askText: async () => 'RESET' });
  onTestFinished(close);
  const reset = async () => defaultSettings({}, 'es');
  globalThis.orvane = { ...globalThis.orvane, settings: { ...globalThis.orvane?.settings, reset } };
  tab('privacy').querySelector<HTMLElement>('[data-action="reset-all"]')!.click();
  await expect.poll(() => readStoredString('UI_ACCENT')).toBe('#6c6fd4');
  expect(readStoredString('UI_FONT_FAMILY')).toBe('system');
  await expect.poll(() => readStoredString('NOTE_FULL_WIDTH')).toBe('0');
  expect(currentLanguage()).toBe('es');
});
