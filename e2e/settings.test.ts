import { mkdir, readdir, readFile, rename, rmdir } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import {
  ACCEPTED_TERMS,
  answerBoxes,
  type LaunchOptions,
  launchOrvane,
  shownBoxes,
} from './launch.ts';

async function launch(options?: LaunchOptions) {
  const app = await launchOrvane(options);
  onTestFinished(app.close);
  return app;
}

/** Files below `folder` that hold the text, as UTF-8 or as browsers store it. */
async function filesWith(text: string, folder: string): Promise<string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const found = entries
    .filter((entry) => entry.isFile())
    .map(async ({ parentPath, name }) => {
      const bytes = await readFile(join(parentPath, name)).catch(() => Buffer.alloc(0));
      return bytes.includes(text) || bytes.includes(Buffer.from(text, 'utf16le')) ? [name] : [];
    });
  return (await Promise.all(found)).flat();
}

test('no secret lies in clear on the disk, not even after a crash in mid-save', async () => {
  const secrets = ['first-old-secret', 'second-new-secret'] as const;
  const app = await launch({ settings: { apiKeys: { openai: secrets[0] } } });
  await app.ask((orvane) => orvane.settings.read());
  expect(await filesWith(secrets[0], app.folders.data)).toEqual([]);

  const saving = app.ask(async (orvane, gemini) => {
    for (;;) {
      await orvane.settings.write({ apiKeys: { gemini }, general: { uiLanguage: 'es' } });
      Object.assign(globalThis, { hasSaved: true });
    }
  }, secrets[1]);
  saving.catch(() => {}); // it ends with the application
  await app.page.waitForFunction(() => 'hasSaved' in globalThis);
  await delay(300);
  app.process.kill('SIGKILL');
  await app.exited;
  for (const secret of secrets) expect(await filesWith(secret, app.folders.data)).toEqual([]);

  const again = await launch({ folders: app.folders });
  const { apiKeys, general } = await again.ask((orvane) => orvane.settings.read());
  expect([apiKeys.openai, apiKeys.gemini]).toEqual(['•••••••• (saved)', '•••••••• (saved)']);
  expect(general.uiLanguage).toBe('es');
});

test('settings of a newer version are left alone', async () => {
  const settings = { version: 3, legal: ACCEPTED_TERMS, general: { uiLanguage: 'es' } };
  const { ask, folders } = await launch({ settings });
  await expect(ask((orvane) => orvane.settings.read())).rejects.toThrow(
    'Settings could not be read. The original file has been preserved.',
  );
  await expect(
    ask((orvane) => orvane.settings.write({ general: { uiLanguage: 'en' } })),
  ).rejects.toThrow('Restore settings.json or use a compatible Orvane version, then restart.');
  expect(await readFile(join(folders.data, 'settings.json'), 'utf8')).toBe(
    JSON.stringify(settings),
  );
  expect((await ask((orvane) => orvane.app.info())).uiLanguage).toBe('es');
});
test('only a click in a native box opens the bridge or resets everything', async () => {
  const { ask, folders } = await launch({
    settings: { version: 2, general: { uiLanguage: 'es' } },
  });
  const open = () =>
    ask((orvane) => orvane.settings.write({ privacy: { mcpBridgeEnabled: true } }));
  await expect(open()).rejects.toThrow('mcp-bridge-declined');
  await answerBoxes(folders, true, true);
  expect((await open()).privacy.mcpBridgeEnabled).toBe(true);
  expect((await ask((orvane) => orvane.settings.reset())).privacy.mcpBridgeEnabled).toBe(false);
  expect(await readdir(folders.data)).not.toContain('settings.json');
  expect((await shownBoxes(folders)).map(({ message, answer }) => [message, answer])).toEqual([
    ['¿Dejar que los asistentes de IA de este ordenador se conecten a ORVANE?', null],
    ['¿Dejar que los asistentes de IA de este ordenador se conecten a ORVANE?', true],
    ['¿Restablecer todo en ORVANE?', true],
  ]);
});

test('every setting within reach of the keyboard, and a refused choice is taken back', async () => {
  const { page, folders } = await launch({
    files: { 'A.md': '# A' },
  });
  const opener = page.locator('#settings-toggle');
  await opener.focus();
  await opener.click();
  const search = page.locator('.set-search');
  await search.fill('zzzz');
  expect(await page.locator('.set-tab-area:not(.set-tab-area-empty)').count()).toBe(0);
  expect(await page.locator('.set-nav-badge:visible').count()).toBe(0);
  await page.keyboard.press('Escape');
  expect(await search.inputValue()).toBe('');
  await page.keyboard.press('Control+8');
  const eighth = page.locator('.set-nav-item').nth(7);
  await expect.poll(() => eighth.getAttribute('class')).toContain(' on');
  await delay(1000); // the way there ends
  expect(await eighth.getAttribute('class')).toContain(' on');

  const density = page.locator('#set-sect-appearance select').first();
  const file = join(folders.data, 'settings.json');
  await rename(file, `${file}.away`);
  await mkdir(file);
  await density.selectOption('compact');
  await expect.poll(() => page.locator('.set-status').textContent()).toMatch(/^✗ /);
  expect(await density.inputValue()).toBe('normal');
  await rmdir(file);
  await rename(`${file}.away`, file);
  await density.selectOption('compact');
  await expect
    .poll(() => page.locator('.set-status').textContent())
    .toBe('✓ Enregistré à l’instant');

  await search.focus();
  await page.keyboard.press('Escape');
  expect(await page.locator('#settings-panel').evaluate((panel: HTMLElement) => panel.inert)).toBe(
    true,
  );
  expect(await opener.evaluate((button) => button === document.activeElement)).toBe(true);
});
