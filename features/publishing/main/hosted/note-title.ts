// What a note calls itself: a site of its own is named after it.

import { lstatSync, readFileSync } from 'node:fs';
import { parseFrontmatter, plainHeader } from '#vault/common/header/properties.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isNeverPublished } from '#vault/common/structure/private-notes.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';

const LARGEST_NOTE = 2_000_000; // bytes

/**
 * The name of its file when the note says nothing, or cannot be read. Undefined for one that no site
 * holds: nobody may learn what it is called.
 */
export function readPublicTitle(vaultRoot: string, path: string): string | undefined {
  const text = readNote(vaultRoot, path);
  if (isNeverPublished(path, plainHeader(text))) return undefined;
  const title = parseFrontmatter(text, Infinity)
    .filter(({ key }) => key.toLowerCase() === 'title')
    .map(({ values }) => values[0]!.trim())
    .find((title) => title !== '');
  return title ?? noteBaseName(path);
}

function readNote(vaultRoot: string, path: string): string {
  try {
    const file = safeVaultPath(vaultRoot, path);
    const entry = lstatSync(file);
    return entry.isFile() && entry.size <= LARGEST_NOTE ? readFileSync(file, 'utf8') : '';
  } catch {
    return '';
  }
}
