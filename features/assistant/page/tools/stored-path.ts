// A path as the vault has it. Files that come from a Mac hold their accents apart, and models write
// them together.

import { baseName, joinPath, parentPath } from '#vault/common/paths/entries.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';

/** The same path when no note, and no folder of notes, is meant by it. */
export function storedNotePath(path: string): string {
  const { entries = {} } = getNoteIndexManifest() ?? {};
  const isPlain = path.normalize('NFC') === path.normalize('NFD');
  if (isPlain || Object.hasOwn(entries, path)) return path;
  const known = Object.keys(entries);
  const note = known.find((other) => isSame(other, path));
  if (note !== undefined) return note;
  const folder = parentPath(path);
  const sibling = known.find((other) => isSame(parentPath(other), folder));
  return sibling === undefined ? path : joinPath(parentPath(sibling), baseName(path));
}

function isSame(a: string, b: string): boolean {
  return a.normalize('NFC') === b.normalize('NFC');
}
