import { expect, onTestFinished, test } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { currentLanguage, setLanguage } from '#base/page/i18n.ts';
import { openTestPanel } from '../test-panel.ts';

test.each([true, false])(
  'whether the window can hide shows beside the switch: %s',
  async (tray) => {
    setLanguage('en');
    const setBackgroundMode = async () => ({ ok: true, enabled: true, tray }) as const;
    globalThis.orvane = { app: { setBackgroundMode } };
    const opened = await openTestPanel(defaultSettings());
    onTestFinished(() => opened.close());
    const warning = () =>
      [...opened.tab('general').querySelectorAll('p')].find(({ textContent }) =>
        textContent.startsWith('Your desktop has no place'),
      )!;
    expect(warning().hidden).toBe(true);
    const background = opened.tab('general').querySelectorAll<HTMLElement>('[role="switch"]')[1]!;
    background.click();
    await expect.poll(() => opened.store.settings.general.backgroundEnabled).toBe(true);
    await expect.poll(() => warning().hidden).toBe(tray);
    background.click();
    await expect.poll(() => warning().hidden).toBe(true);
  },
);

test('the language chosen last is the one that is kept', async () => {
  setLanguage('en');
  const opened = await openTestPanel(defaultSettings({}, 'en'));
  onTestFinished(() => opened.close());
  const list = opened.tab('general').querySelector('select')!;
  for (const language of ['es', 'fr']) {
    list.value = language;
    list.dispatchEvent(new Event('change'));
  }
  await expect.poll(currentLanguage).toBe('fr');
  const kept = opened.store.writes.map(({ general }) => general?.uiLanguage);
  expect(kept).toEqual(['es', 'fr']); // nothing written again, which might come after a newer choice
});
