// Which notes the search looks into, and how it reads them: in its own thread, where a slow disk keeps
// nobody waiting.

import { lstat, readFile } from 'node:fs/promises';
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

/** The note as it is now; undefined when there is none. */
export async function readNote(root: string, path: string): Promise<ReadNote | undefined> {
  const file = `${root}/${path}`;
  try {
    const found = await lstat(file);
    if (!found.isFile()) return undefined;
    return { path, mtime: found.mtimeMs, text: await readFile(file, 'utf8') };
  } catch (error) {
    if (isMissingPath(error)) return undefined;
    throw error;
  }
}

/** Read while the last ones are taken in. */
const AT_ONCE = 32;

/** Those that cannot be read are left out. */
export async function* readNotes(root: string, paths: readonly string[]): AsyncGenerator<ReadNote> {
  const readFrom = (from: number) =>
    Promise.all(
      paths.slice(from, from + AT_ONCE).map((path) => readNote(root, path).catch(() => undefined)),
    );
  let next = readFrom(0);
  for (let from = 0; from < paths.length; from += AT_ONCE) {
    const notes = await next;
    next = readFrom(from + AT_ONCE);
    for (const note of notes) if (note) yield note;
  }
}
