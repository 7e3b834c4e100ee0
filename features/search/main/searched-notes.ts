// Which notes the search looks into, and how it reads them: in its own thread, where a slow disk keeps
// nobody waiting.

import { existsSync, lstatSync, readFileSync } from 'node:fs';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

export interface ReadNote {
  path: string;
  /** Milliseconds since the epoch, with their fraction. */
  mtime: number;
  text: string;
}

/** Conversations with the assistant are notes too: without this it would quote itself. */
export function isSearchedNote(path: string): boolean {
  return path.endsWith('.md') && !isKivoBlindPath(path) && !isIndexInfra(path);
}

/** The note as it is now; undefined when there is none. Without its vault nothing is known of it. */
export function readNote(root: string, path: string): ReadNote | undefined {
  const file = `${root}/${path}`;
  try {
    const found = lstatSync(file);
    if (!found.isFile()) return undefined;
    return { path, mtime: found.mtimeMs, text: readFileSync(file, 'utf8') };
  } catch (error) {
    if (isMissingPath(error) && existsSync(root)) return undefined;
    throw error;
  }
}
