// Finds the notes and folders that a card's settings offer.

import { accentedNameFilter } from '#base/common/prose/letters.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { FolderEntry } from '#contract/channels/vault-scans.ts';
import { notesNamedLike } from '#vault/common/notes-by-name.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { sourceTitleOfPath } from '../../cards/kit/formats.ts';
import type { HubNote } from '../../options.ts';

export interface Found {
  path: string;
  title: string;
  snippet?: string;
}

const NOTE_HITS = 6;
const FOLDER_HITS = 8;
const SNIPPET_LENGTH = 90;
const MAX_FOLDERS = 400;
const MAX_DEPTH = 4;

/** By name, then by their words, then by a part of the title. Rejects when nothing could be found out. */
export async function searchNotes(query: string, nodes: readonly HubNote[]): Promise<Found[]> {
  let failure: unknown;
  const hits = await getOrvane()
    ?.vault?.search?.(query)
    .catch((error) => {
      failure = error;
      return [];
    });
  const wanted = query.toLowerCase();
  const names = notesNamedLike(
    query,
    nodes.map(({ id }) => id),
  );
  const titled = nodes.filter(({ id, title }) => (title || id).toLowerCase().includes(wanted));
  /** What tells each of them from others. */
  const found = new Map(names.map((path) => [path, parentPath(path)]));
  for (const { path, snippet } of hits ?? []) {
    if (!found.has(path)) found.set(path, snippet.trim().slice(0, SNIPPET_LENGTH));
  }
  for (const { id } of titled) if (!found.has(id)) found.set(id, parentPath(id));
  if (failure !== undefined && found.size === 0) throw failure;
  return [...found]
    .slice(0, NOTE_HITS)
    .map(([path, snippet]) => ({ path, title: sourceTitleOfPath(path), snippet }));
}

/** Lists the vault's folders once, unless that fails, and looks in that list. */
export function createFolderSearch() {
  let listing: Promise<string[]> | undefined;
  return async (query: string): Promise<Found[]> => {
    const list = getOrvane()?.vault?.listNotes;
    listing ??= list ? listVaultFolders(list) : Promise.resolve([]);
    const folders = await listing.catch((error) => {
      listing = undefined;
      throw error;
    });
    return folders
      .filter(accentedNameFilter(query))
      .slice(0, FOLDER_HITS)
      .map((path) => {
        const parent = parentPath(path);
        return { path, title: baseName(path), ...(parent && { snippet: `${parent}/` }) };
      });
  };
}

/** The top ones first. Rejects when the vault itself cannot be listed. */
async function listVaultFolders(
  list: (folder: string) => Promise<readonly FolderEntry[]>,
): Promise<string[]> {
  const found: string[] = [];
  let level = [''];
  for (let depth = 1; depth <= MAX_DEPTH && level.length > 0; depth++) {
    const next: string[] = [];
    for (const folder of level) {
      const entries = await list(folder).catch((error) => {
        if (folder === '') throw error;
        return [];
      });
      const below = entries.filter(({ isDir }) => isDir).map(({ path }) => path);
      next.push(...below.sort((a, b) => a.localeCompare(b)));
      if (found.length + next.length >= MAX_FOLDERS)
        return [...found, ...next].slice(0, MAX_FOLDERS);
    }
    found.push(...next);
    level = next;
  }
  return found;
}
