// The notes that an import would copy. It waits for the disk, so a thread of its own looks.

import { isMd } from '#vault/common/paths/entries.ts';
import { walkFolder } from '#vault/main/catalogue/walk.ts';
import { isIgnoredEntryName } from '#vault/main/universe/discovery.ts';

const MAX_IMPORT_FILES = 5000;
const MAX_OTHER_FILES = 100_000;
/** Folders in one another; what lies deeper is not looked at. */
const MAX_DEPTH = 32;

export interface MarkdownInventory {
  /** Relative to the folder, in the order in which people see them. */
  files: string[];
  /** There are more than were asked for. */
  truncated: boolean;
}

/** Nothing hidden, nothing of other tools, and no link is followed. */
export function listMarkdownFiles(root: string, max = MAX_IMPORT_FILES): MarkdownInventory {
  const files: string[] = [];
  for (const path of visibleFiles(root)) {
    if (!isMd(path)) continue;
    if (files.length === max) return { files, truncated: true };
    files.push(path);
  }
  return { files, truncated: false };
}

/** What the notes may show or link. */
export function listOtherFiles(root: string): string[] {
  const files: string[] = [];
  for (const path of visibleFiles(root)) {
    if (!isMd(path)) files.push(path);
    if (files.length === MAX_OTHER_FILES) break;
  }
  return files;
}

function* visibleFiles(root: string): Generator<string> {
  const { compare } = new Intl.Collator();
  const walk = walkFolder(root, {
    enters: ({ name, depth }) => !isIgnoredEntryName(name) && depth <= MAX_DEPTH,
    order: (a, b) => compare(a.name, b.name),
  });
  for (const { path, name, type } of walk) {
    if (type.isFile() && !name.startsWith('.')) yield path;
  }
}
