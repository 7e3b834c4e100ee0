// Finds the notes and folders that a card's settings offer.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { FolderEntry } from '#contract/channels/vault-scans.ts';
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

/** By their words; where these find nothing, by title. Rejects when neither could look. */
export async function searchNotes(query: string, nodes: readonly HubNote[]): Promise<Found[]> {
  let failure: unknown;
  const hits = await getOrvane()
    ?.vault?.search?.(query)
    .catch((error) => {
      failure = error;
      return [];
    });
  if (hits && hits.length > 0) {
    return hits.slice(0, NOTE_HITS).map(({ path, snippet }) => {
      return {
        path,
        title: sourceTitleOfPath(path),
        snippet: snippet.trim().slice(0, SNIPPET_LENGTH),
      };
    });
  }
  const wanted = query.toLowerCase();
  const named = nodes
    .filter(({ id, title }) => (title || id).toLowerCase().includes(wanted))
    .slice(0, NOTE_HITS)
    .map(({ id, title }) => ({ path: id, title: title || sourceTitleOfPath(id) }));
  if (failure !== undefined && named.length === 0) throw failure;
  return named;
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
      .filter((path) => path.toLowerCase().includes(query.toLowerCase()))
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
