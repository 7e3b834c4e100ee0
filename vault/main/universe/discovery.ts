// Finds the universes in their parent folder, those put there by hand included. Reads only.

import type { Dirent } from 'node:fs';
import { readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { isPackaged } from '#base/main/application.ts';
import { ORVANE_UNIVERSES_DIR, withoutUniversesRoot } from './parent-folder.ts';

const MAX_CANDIDATES = 200;
const MAX_PROBED_FOLDERS = 40;
const MARKER_FOLDERS = ['.obsidian', '.orvane'];

export interface DiscoveredUniverse {
  name: string;
  absPath: string;
}

/** A test run without a folder of its own for universes must not see those of its user. */
export async function discoverOwnUniverses(): Promise<DiscoveredUniverse[]> {
  const isBlind =
    !isPackaged && process.env.ORVANE_E2E === '1' && !process.env.ORVANE_UNIVERSES_DIR;
  return isBlind ? [] : discoverUniverses(ORVANE_UNIVERSES_DIR);
}

export async function discoverUniverses(parentDir: unknown): Promise<DiscoveredUniverse[]> {
  if (typeof parentDir !== 'string' || parentDir.trim() === '') return [];
  const parent = resolve(parentDir.trim());
  const candidates = (await listFolder(parent)).filter(isSearched).slice(0, MAX_CANDIDATES);
  const judged = await Promise.all(
    candidates.map(async ({ name }) => {
      const absPath = join(parent, name);
      return (await looksLikeUniverse(absPath)) ? [{ name, absPath }] : [];
    }),
  );
  return withoutUniversesRoot(judged.flat(), parent);
}

/** True for a folder with a note at its top or one level down, or with the marks of a vault. */
async function looksLikeUniverse(folder: string): Promise<boolean> {
  const entries = await listFolder(folder);
  if (entries.some((entry) => entry.isFile() && isNoteName(entry.name))) return true;
  if (entries.some((entry) => entry.isDirectory() && MARKER_FOLDERS.includes(entry.name))) {
    return true;
  }
  const probed = entries.filter(isSearched).slice(0, MAX_PROBED_FOLDERS);
  const inside = await Promise.all(probed.map(({ name }) => listFolder(join(folder, name))));
  return inside.flat().some(({ name }) => isNoteName(name));
}

export function isIgnoredEntryName(name: string): boolean {
  return name === '' || name.startsWith('.') || name === 'node_modules';
}

function isSearched(entry: Dirent): boolean {
  return entry.isDirectory() && !isIgnoredEntryName(entry.name);
}

function isNoteName(name: string): boolean {
  return !name.startsWith('.') && name.toLowerCase().endsWith('.md');
}

/** A folder that cannot be listed holds no universe. */
async function listFolder(folder: string): Promise<Dirent[]> {
  return readdir(folder, { withFileTypes: true }).catch(() => []);
}
