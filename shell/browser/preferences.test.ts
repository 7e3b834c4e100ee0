import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { changePreferences, keepPlace } from './preferences.ts';

test('a window that fills the screen has its old place once it no longer does', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'shell-preferences-'));
  onTestFinished(() => rm(profile, { recursive: true }));
  const file = join(profile, 'Default/Preferences');
  await mkdir(join(profile, 'Default'));
  // As the browser leaves it when the desktop made the window fill the screen.
  const main = { left: 0, top: 37, right: 1366, bottom: 768, maximized: true };
  const question = { left: 400, top: 270, right: 880, bottom: 530, maximized: false };
  const places = { browser: { app_window_placement: { main, question } } };
  await writeFile(file, JSON.stringify(places));
  changePreferences(profile, keepPlace({ x: 150, y: 120, width: 900, height: 500 }));
  expect(JSON.parse(await readFile(file, 'utf8')).browser.app_window_placement).toEqual({
    main: { left: 150, top: 120, right: 1050, bottom: 620, maximized: true },
    question,
  });
});
