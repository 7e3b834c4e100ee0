import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { setUserDataFolder, userDataPath } from '#base/main/user-data.ts';
import type { Bounds, ShellWindow } from '#shell/types.ts';
import { keepBounds, readOpeningBounds } from './bounds.ts';

const SCREEN = { x: 0, y: 0, width: 1920, height: 1080 };
const SAVED = { x: 100, y: 50, width: 900, height: 700 };

beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-bounds-'));
  setUserDataFolder(folder);
  onTestFinished(() => rm(folder, { recursive: true }));
});

test.each([
  ['where it was left', JSON.stringify(SAVED), SAVED],
  ['not on a display that is gone', '{"x":4000,"y":50,"width":900,"height":700}', 'size'],
  [
    'no larger than what is there',
    '{"x":0,"y":0,"width":2560,"height":700}',
    { width: 1920, height: 700 },
  ],
  ['with its size alone', '{"width":900,"height":700}', 'size'],
  ['as ever, after a damaged file', '{"width":"900"', undefined],
])('the main window opens %s', async (_case, state, expected) => {
  await writeFile(userDataPath('window-state.json'), state);
  const bounds = expected === 'size' ? { width: 900, height: 700 } : expected;
  expect(readOpeningBounds([SCREEN])).toEqual(bounds);
  await writeFile(userDataPath('settings.json'), '{"general":{"rememberWindowPosition":false}}');
  expect(readOpeningBounds([SCREEN])).toBeUndefined();
});

test('a window that closes while it moves is remembered where it ends', async () => {
  let moved = (_bounds: Bounds) => {};
  let close = async () => true;
  const window = {
    bounds: vi.fn(async () => SAVED),
    onBoundsChanged: (listener: typeof moved) => (moved = listener),
    onClose: (listener: typeof close) => (close = listener),
    onClosed: () => {},
  };
  keepBounds(window as unknown as ShellWindow);
  for (let at = 0; at < 20; at++) moved(SAVED);
  expect(await close()).toBe(true);
  expect(window.bounds).toHaveBeenCalledOnce();
  expect(JSON.parse(await readFile(userDataPath('window-state.json'), 'utf8'))).toEqual(SAVED);
});
