// Backgrounds of the chat for the pages that make and show them. No path ever comes from a page: what
// goes out or comes in, the user chooses in a box of the system.

import { readFile, stat } from 'node:fs/promises';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { getMainWindow } from '#base/main/ipc/main-window.ts';
import type { Shell } from '#shell/types.ts';
import { THEME_FILE_MAX_BYTES } from '../common/theme-media.ts';
import { listThemes, readThemeMedia, removeTheme, saveTheme } from './themes.ts';

const EXTENSION = 'orvane-theme';
const FILTERS = [{ name: 'Orvane theme', extensions: [EXTENSION] }];
const LONGEST_NAME = 60;

export function registerKivoThemesHandlers(shell: Pick<Shell, 'pickPaths'>): void {
  handleTyped('themes:list', listThemes);
  handleTyped('themes:save', (_event, theme) => saveTheme(theme));
  handleTyped('themes:readMedia', (_event, id) => readThemeMedia(id));
  handleTyped('themes:remove', (_event, id) => removeTheme(id));
  handleTyped('themes:export', async (_event, bytes, suggestedName) => {
    if (!(bytes instanceof Uint8Array) || bytes.length > THEME_FILE_MAX_BYTES) {
      return { ok: false, reason: 'file_too_big' };
    }
    const fileName = packageName(suggestedName);
    const picker = { kind: 'save', title: 'Orvane', fileName, filters: FILTERS } as const;
    const [path] = await shell.pickPaths(picker, getMainWindow());
    if (path === undefined) return { ok: false, reason: 'canceled' };
    await atomicWriteText(path, bytes, 0o644);
    return { ok: true };
  });
  handleTyped('themes:import', async () => {
    const picker = { kind: 'file', title: 'Orvane', filters: FILTERS } as const;
    const [path] = await shell.pickPaths(picker, getMainWindow());
    if (path === undefined) return { ok: false, reason: 'canceled' };
    const found = await stat(path).catch(() => undefined);
    if (!found?.isFile()) return { ok: false, reason: 'not_found' };
    if (found.size > THEME_FILE_MAX_BYTES) return { ok: false, reason: 'file_too_big' };
    return { ok: true, bytes: await readFile(path) };
  });
}

/** Without the characters that some system forbids in names. */
function packageName(suggested: unknown): string {
  const name = typeof suggested === 'string' ? suggested : '';
  const allowed = name.replace(/[\\/:*?"<>|\p{Cc}]/gu, '').slice(0, LONGEST_NAME);
  return `${allowed.trim() || 'fond'}.${EXTENSION}`;
}
