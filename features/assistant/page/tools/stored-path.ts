// A path as the vault has it. Files that come from a Mac hold their accents apart, models write them
// together, and they care little for capitals.

import { basenameTitle } from '#vault/common/header/title.ts';
import { parseWikilinkTarget, wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { baseName, joinPath, parentPath } from '#vault/common/paths/entries.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';

export function storedNotePath(path: string): string {
  return storedAmong(path, getNoteIndexManifest()?.entries ?? {});
}

export function isStoredNote(path: string): boolean {
  return Object.hasOwn(getNoteIndexManifest()?.entries ?? {}, path);
}

/**
 * The note that is meant by `[[Thé]]`, "Thé", "Thé.md" or "Boissons/Thé": models often know a note by
 * its name only. Null when there is none, or more than one.
 */
export function noteNamed(
  name: string,
  notes: Readonly<Record<string, unknown>> = getNoteIndexManifest()?.entries ?? {},
): string | null {
  const target = parseWikilinkTarget(name.trim().replace(/^\[\[|\]\]$/g, ''));
  const path = storedAmong(`${target}.md`, notes);
  if (Object.hasOwn(notes, path)) return path;
  const key = wikilinkKey(target);
  const named = Object.keys(notes).filter(
    (path) => wikilinkKey(basenameTitle(path)) === key && !isKivoBlindPath(path),
  );
  return named.length === 1 ? named[0]! : null;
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
