// What a note calls itself: a site of its own is named after it.

import { lstatSync, readFileSync } from 'node:fs';
import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';

const LARGEST_NOTE = 2_000_000; // bytes

/** The name of its file when the note says nothing, or cannot be read. */
export function readNoteTitle(vaultRoot: string, path: string): string {
  return titleInHeader(vaultRoot, path) ?? noteBaseName(path);
}

function titleInHeader(vaultRoot: string, path: string): string | undefined {
  try {
    const file = safeVaultPath(vaultRoot, path);
    const entry = lstatSync(file);
    if (!entry.isFile() || entry.size > LARGEST_NOTE) return undefined;
    return parseFrontmatter(readFileSync(file, 'utf8'), Infinity)
      .filter(({ key }) => key.toLowerCase() === 'title')
      .map(({ values }) => values[0]!.trim())
      .find((title) => title !== '');
  } catch {
    return undefined;
  }
}
