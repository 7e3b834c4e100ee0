// A path as the vault has it. Files that come from a Mac hold their accents apart, models write them
// together, and they care little for capitals.

import { baseName, joinPath, parentPath } from '#vault/common/paths/entries.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';

export function storedNotePath(path: string): string {
  return storedAmong(path, getNoteIndexManifest()?.entries ?? {});
}

/** A new note goes to the folder that is meant, and not to another one of nearly the same name. */
export function storedAmong(path: string, notes: Readonly<Record<string, unknown>>): string {
  if (Object.hasOwn(notes, path)) return path;
  const composed = path.normalize('NFC');
  const known = Object.keys(notes);
  const note = known.find((other) => other.normalize('NFC') === composed);
  if (note !== undefined) return note;
  const folder = parentPath(path);
  const folders = new Set(known.map(parentPath));
  if (folder === '' || folders.has(folder)) return path;
  const wanted = folder.normalize('NFC').toLowerCase();
  const meant = [...folders].find((other) => other.normalize('NFC').toLowerCase() === wanted);
  return meant === undefined ? path : joinPath(meant, baseName(path));
}
