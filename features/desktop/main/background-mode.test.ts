import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Shell, ShellWindow, TrayOptions } from '#shell/types.ts';

const LABELS = { open: 'Ouvrir Orvane', quit: 'Quitter', status: 'Orvane tourne' };

let background: ReturnType<typeof import('./background-mode.ts').createBackgroundMode>;
let ask: (channel: string, ...args: unknown[]) => Promise<unknown>;
let close: () => Promise<boolean>;
let shell: { createTray: unknown; isQuitting: boolean };
const hide = vi.fn(async () => {});
const quit = vi.fn();
const tray = { setItems: vi.fn(), destroy: vi.fn() };
const createTray = vi.fn(async (_options: TrayOptions) => tray);

beforeEach(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  vi.clearAllMocks();
  vi.resetModules(); // a new run of the application
  const folder = await mkdtemp(join(tmpdir(), 'orvane-background-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await writeFile(join(folder, 'settings.json'), '{"general":{"backgroundEnabled":true}}');
  (await import('#base/main/user-data.ts')).setUserDataFolder(folder);
  const { createBackgroundMode } = await import('./background-mode.ts');
  shell = { createTray, isQuitting: false };
  background = createBackgroundMode(shell as unknown as Shell, quit);
  background.registerBackgroundHandlers();
  ({ ask } = (await import('#base/main/ipc/test-page.ts')).openTestPage());
  const onClose = (listener: typeof close) => (close = listener);
  background.attachWindowClose({ hide, onClose } as unknown as ShellWindow);
});

test('a window hides only while an icon leads back to it', async () => {
  expect(await close()).toBe(true); // the mode is on, but no page has named the icon's items
  expect(await ask('app:setBackgroundMode', { enabled: true, labels: LABELS })).toEqual({
    ok: true,
    enabled: true,
    tray: true,
  });
  expect(await close()).toBe(false);
  expect(hide).toHaveBeenCalledOnce();

  await ask('app:setBackgroundMode', { enabled: false });
  expect(tray.destroy).toHaveBeenCalledOnce();
  expect(await close()).toBe(true);
});

test('quitting closes the window for good, unless another one refuses to close', async () => {
  await ask('app:setBackgroundMode', { enabled: true, labels: LABELS });
  createTray.mock.lastCall?.[0].onChoose('quit');
  expect(quit).toHaveBeenCalledOnce();
  shell.isQuitting = true;
  expect(await close()).toBe(true);
  shell.isQuitting = false;
  expect(await close()).toBe(false);
});

test('a half-translated icon is never shown', async () => {
  const labels = { ...LABELS, status: ' ' };
  const answer = await ask('app:setBackgroundMode', { enabled: false, labels });
  expect(answer).toEqual({ ok: true, enabled: true, tray: false });
  expect(createTray).not.toHaveBeenCalled();
});

test('the settings have the last word, also when a profile or a reset changes them', async () => {
  await ask('app:setBackgroundMode', { enabled: false, labels: LABELS });
  const { settingsStore } = await import('#base/main/settings/settings.ts');
  const { general } = await settingsStore().load();
  await settingsStore().update((settings) => ({ ...settings, general }));
  await expect.poll(() => createTray.mock.calls.length).toBe(1);
  expect(await close()).toBe(false);
  await settingsStore().reset();
  await expect.poll(() => tray.destroy.mock.calls.length).toBe(1);
  expect(await close()).toBe(true);
});
