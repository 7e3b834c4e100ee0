// The main window from its first moment on: terms, modes, keys, and the universe with its panels.

import { expect, onTestFinished, test } from 'vitest';
import {
  STORAGE_KEYS,
  type StorageKeyName,
  UNIVERSE_SCOPED_KEYS,
} from '#base/common/storage/keys.ts';
import { type LaunchOptions, launchOrvane, openNote } from './launch.ts';

async function open(options: LaunchOptions) {
  const app = await launchOrvane(options);
  onTestFinished(app.close);
  const complaints: string[] = [];
  app.page.on('pageerror', ({ message }) => complaints.push(message));
  const session = await app.page.context().newCDPSession(app.page);
  await session.send('Emulation.setFocusEmulationEnabled', { enabled: true });
  const isReady = () => performance.getEntriesByName('orvane:boot-complete').length > 0;
  return { ...app, complaints, ready: () => app.page.waitForFunction(isReady) };
}

test('the terms come first, in the language of the settings; then the window opens', async () => {
  const { page, ready, complaints } = await open({
    settings: { legal: undefined, general: { uiLanguage: 'es' } },
  });
  await page.getByText('Antes de empezar').waitFor();
  expect(await page.locator('#stage canvas').count()).toBe(0);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Aceptar y continuar' }).click();
  await ready();
  expect(await page.locator('html').getAttribute('lang')).toBe('es');
  expect(complaints).toEqual([]);
});

test('another language is there at once, and at the next start', async () => {
  const { page, ready, complaints, ask } = await open({});
  await ready();
  await page.getByRole('button', { name: 'Réglages' }).first().click();
  const languages = page.locator('select', { hasText: 'Español' });
  await languages.first().selectOption('Español'); // then that of Kivo's answers
  await page.getByText('✓ Guardado').waitFor();
  await page.getByRole('button', { name: 'Carpetas' }).waitFor();
  expect((await ask((orvane) => orvane.app.info())).uiLanguage).toBe('es');
  await page.reload();
  await page.getByRole('button', { name: 'Carpetas' }).waitFor();
  expect(complaints).toEqual([]);
});

test('Escape leads from what is open to the hub and on to the universe', async () => {
  const { page, ready } = await open({});
  await ready();
  const shortcuts = page.locator('#shortcuts-overlay.on');
  await page.keyboard.press('?');
  await shortcuts.waitFor();
  await page.keyboard.press('Escape');
  await shortcuts.waitFor({ state: 'detached' });
  expect(await page.locator('body.tx-mode-hub').count()).toBe(1);
  await page.keyboard.press('Escape');
  await page.locator('body.tx-mode-explore.tx-view-scene').waitFor();
  await page.getByText('Mode Explore').waitFor();
});

test('the keyboard goes on in a note opened from the hub, not behind it, and comes back with Escape', async () => {
  const universe = JSON.stringify({ presetId: 'build', modules: ['projects'] });
  const { page, ready } = await open({
    files: { 'Projets/Plan/Plan.md': '# Plan', '.orvane/universe.json': universe },
  });
  await ready();
  const row = page.locator('.vault-hub button', { hasText: 'Plan' });
  await row.click();
  await page.locator('#note-reader .zr-content:focus').waitFor(); // and is scrolled by keys
  await page.keyboard.press('Escape');
  await row.focus();
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'Plan' }).waitFor();
  await row.waitFor({ state: 'hidden' });
  await page.keyboard.press('Escape');
  await expect.poll(() => row.evaluate((element) => element === document.activeElement)).toBe(true);
});

test('a chosen note shows as text what it holds, and where its links lead', async () => {
  const names = Array.from({ length: 13 }, (_, i) => `L${i + 1}`);
  const { page, ready } = await open({
    settings: { general: { uiLanguage: 'en' } },
    files: {
      'Hub.md': `---\ntitle: <b>Hub</b>\n---\n${names.map((name) => `[[${name}]]`).join(' ')}`,
      ...Object.fromEntries(names.map((name) => [`${name}.md`, 'x'])),
    },
  });
  await ready();
  await page.keyboard.press('Control+3');
  await page.evaluate('__orvane.select("Hub.md")');
  const info = page.locator('#info.on');
  await info.getByText('<b>Hub</b>').first().waitFor();
  expect(await info.locator('.linkitem').count()).toBe(12);
  await info.getByText('+1 more').click();
  expect(await info.locator('.linkitem').count()).toBe(13);
});

test('a right-click on a note of the universe opens it beside the others', async () => {
  const { page, ready } = await open({
    settings: { general: { uiLanguage: 'en' } },
    files: { 'Lone.md': 'All by itself' },
  });
  await ready();
  await page.keyboard.press('Control+3');
  await page.evaluate('__orvane.resetView()');
  const place = (): Promise<[number, number]> =>
    page.evaluate(`(() => {
      const { x, y, z } = __orvane.positionOf('Lone.md');
      const seen = __orvane.camera.position.clone().set(x, y, z).project(__orvane.camera);
      return [((seen.x + 1) / 2) * innerWidth, ((1 - seen.y) / 2) * innerHeight];
    })()`);
  const menu = page.locator('#node-context-menu.ncm-on');
  await expect // it still flies to its place
    .poll(
      async () => {
        await page.mouse.click(...(await place()), { button: 'right' });
        await page.waitForTimeout(300);
        return menu.count();
      },
      { timeout: 30_000 },
    )
    .toBe(1);
  await menu.getByText('Open in floating window').click();
  await page.getByText('All by itself').waitFor();
});

test('beside an open note the universe keeps its controls; the chosen theme holds from the start', async () => {
  const { page, ready } = await open({
    settings: {
      general: { uiLanguage: 'en' },
      appearance: { theme: 'light' },
    },
    files: { 'Tea.md': 'Oolong' },
  });
  await ready();
  expect(await page.locator('body').getAttribute('data-theme')).toBe('light');
  await page.keyboard.press('Control+2');
  await openNote(page, 'Tea.md');
  await page.getByText('Oolong').waitFor();
  await page.locator('#cam-lock').click();
  await page.getByRole('button', { name: 'Unlock' }).waitFor();
});

test('notes keep their width when the browser lost what it had stored', async () => {
  const { page, ask, ready } = await open({
    settings: { general: { uiLanguage: 'en' } },
  });
  await ready();
  await ask((orvane) =>
    orvane.app.criticalStorageSave({
      universeId: localStorage.getItem('orvane.__universe-active.v1')!,
      key: 'NOTE_FULL_WIDTH',
      value: '1',
    }),
  );
  await page.evaluate(() => localStorage.clear());
  await page.reload();
  await ready();
  expect(await page.locator('body.note-full-width').count()).toBe(1);
});

test('no stored value, however damaged, keeps notes from opening', async () => {
  const { page, ready, complaints } = await open({
    settings: { general: { uiLanguage: 'en' } },
    files: { 'Tea.md': 'Oolong' },
  });
  await ready();
  const keys = Object.entries(STORAGE_KEYS)
    .filter(([, key]) => !key.includes('.__'))
    .map(([name, key]) => ({ key, isScoped: UNIVERSE_SCOPED_KEYS.has(name as StorageKeyName) }));
  for (const value of ['{}', '[null]']) {
    await page.evaluate(
      ([keys, value]) => {
        const universe = localStorage.getItem('orvane.__universe-active.v1');
        for (const { key, isScoped } of keys) {
          localStorage.setItem(isScoped ? `${universe}:${key}` : key, value);
        }
      },
      [keys, value] as const,
    );
    await page.reload();
    await ready();
    await openNote(page, 'Tea.md');
  }
  expect(complaints).toEqual([]);
});
