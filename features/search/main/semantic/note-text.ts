// What the model reads of a note: its title, and the beginning of its text without markup.

import { open } from 'node:fs/promises';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { plainText } from '../../common/plain-text.ts';

/** A model reads a page at most, whatever the length of the note. */
const MOST_BYTES = 64 * 1024;
const MOST_CHARACTERS = 1000;

/** Null when the note is gone, or closed to us. */
export async function readNoteText(vaultRoot: string, path: string): Promise<string | null> {
  try {
    const file = await open(safeVaultPath(vaultRoot, path));
    try {
      const { buffer, bytesRead } = await file.read(Buffer.alloc(MOST_BYTES), 0, MOST_BYTES, 0);
      const body = frontmatterBody(buffer.toString('utf8', 0, bytesRead));
      return `${noteBaseName(path)}. ${plainText(body, MOST_CHARACTERS)}`;
    } finally {
      await file.close();
    }
  } catch {
    return null;
  }
}
