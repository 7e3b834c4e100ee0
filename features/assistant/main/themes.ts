// The backgrounds of the chat that people made on this machine: a folder each in the user data, with
// a description and, for one made from a film or picture, that file.

import { randomInt } from 'node:crypto';
import { mkdir, readdir, readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { SavedTheme, ThemeChannels } from '#contract/channels/themes.ts';
import { moveToTrash } from '#shell/index.ts';
import {
  isMediaFileName,
  MEDIA_MAX_BYTES,
  THEME_JSON,
  THEME_JSON_MAX_BYTES,
} from '../common/theme-media.ts';
import { isThemeId, planSave, sourceOf } from './theme-request.ts';

export async function listThemes(): Promise<SavedTheme[]> {
  const names = await readdir(userDataPath('themes')).catch(() => []);
  const themes = names
    .filter(isThemeId)
    .sort()
    .map(async (id) => {
      const themeJson = await readDescription(id);
      return themeJson === undefined ? [] : [{ id, themeJson }];
    });
  return (await Promise.all(themes)).flat();
}

/** The media goes first: a failure leaves the old description in place. Nothing is ever deleted. */
export async function saveTheme(
  request: unknown,
): Promise<ReturnType<ThemeChannels['themes:save']>> {
  const planned = planSave(request);
  if (!planned.ok) return planned;
  const { id = newThemeId(), themeJson, mediaFile, media } = planned.plan;
  if (planned.plan.id !== undefined) {
    if ((await readDescription(id)) === undefined) return { ok: false, reason: 'not_found' };
    const isMissing = mediaFile && !media && !(await sizeOf(themePath(id, mediaFile)));
    if (isMissing) return { ok: false, reason: 'media_missing' };
  }
  await mkdir(themePath(id), { recursive: true });
  if (mediaFile && media) await atomicWriteText(themePath(id, mediaFile), media);
  await atomicWriteText(themePath(id, THEME_JSON), themeJson);
  return { ok: true, id };
}

/** Null when there is none, or none that may be read. */
export async function readThemeMedia(id: unknown): Promise<Uint8Array | null> {
  if (!isThemeId(id)) return null;
  const file = sourceOf((await readDescription(id)) ?? '')?.file;
  return isMediaFileName(file) ? ((await readUpTo(MEDIA_MAX_BYTES, id, file)) ?? null) : null;
}

/** False when there is no such background. */
export async function removeTheme(id: unknown): Promise<boolean> {
  if (!isThemeId(id) || (await readDescription(id)) === undefined) return false;
  await moveToTrash(themePath(id));
  return true;
}

/** Undefined counts as no background: damaged ones hide themselves, not the others. */
async function readDescription(id: string): Promise<string | undefined> {
  return (await readUpTo(THEME_JSON_MAX_BYTES, id, THEME_JSON))?.toString('utf8');
}

async function readUpTo(mostBytes: number, id: string, name: string): Promise<Buffer | undefined> {
  const path = themePath(id, name);
  const size = await sizeOf(path);
  if (size === undefined || size > mostBytes) return undefined;
  return readFile(path).catch(() => undefined);
}

/** Undefined for what is no file. */
async function sizeOf(path: string): Promise<number | undefined> {
  const found = await stat(path).catch(() => undefined);
  return found?.isFile() ? found.size : undefined;
}

/** Only of an id that was checked. */
function themePath(id: string, ...names: string[]): string {
  return join(userDataPath('themes'), id, ...names);
}

function newThemeId(): string {
  const random = randomInt(36 ** 5)
    .toString(36)
    .padStart(5, '0');
  return `t-${Date.now().toString(36)}-${random}`;
}
