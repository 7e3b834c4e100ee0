// Which notes the search looks into, and how it reads them: in its own thread, where a slow disk keeps
// nobody waiting.

import { closeSync, existsSync, lstatSync, openSync, readSync } from 'node:fs';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { isGeneratedIndexNote } from '#vault/common/note-index/model.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

export interface ReadNote {
  path: string;
  /** Milliseconds since the epoch, with their fraction. */
  mtime: number;
  text: string;
}

/** A longer one is a log or a dump: its beginning says what it is, and the rest would hold up all others. */
const MOST_BYTES = 4 * 1024 * 1024;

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
    const text = readStart(file, found.size);
    // A copy of the index, as a sync leaves it, would be found for whatever the notes say.
    const isIndex = path.startsWith('_INDEX') && isGeneratedIndexNote(text);
    return { path, mtime: found.mtimeMs, text: isIndex ? '' : text };
  } catch (error) {
    if (isMissingPath(error) && existsSync(root)) return undefined;
    throw error;
  }
}

function readStart(path: string, size: number): string {
  const bytes = Buffer.allocUnsafe(Math.min(size, MOST_BYTES));
  const file = openSync(path, 'r');
  try {
    let length = 0;
    for (let read = -1; read !== 0 && length < bytes.length; length += read) {
      read = readSync(file, bytes, length, bytes.length - length, null);
    }
    // A letter that the end cuts in two is left out.
    return new TextDecoder().decode(bytes.subarray(0, length), { stream: size > MOST_BYTES });
  } finally {
    closeSync(file);
  }
}
