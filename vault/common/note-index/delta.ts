// What a batch of changed files means for the note index.

import { isIndexInfra } from '../paths/index-infra.ts';
import { buildNoteIndexEntry, type NoteIndexEntry } from './entry.ts';
import { indexEntryAt, type NoteIndexManifest } from './model.ts';

export type IndexDelta =
  | { type: 'add' | 'modify'; entry: NoteIndexEntry }
  | { type: 'rename'; from: string; entry: NoteIndexEntry }
  | { type: 'delete'; path: string };

export interface ReadNote {
  content: string;
  mtime: number;
}

/**
 * `contents` has nothing for a note that is gone. A note is known to have moved, and keeps its
 * summary, when it left one place and came to another in the same batch.
 */
export function computeIndexDelta(
  manifest: NoteIndexManifest,
  paths: readonly string[],
  contents: ReadonlyMap<string, ReadNote | null | undefined>,
): IndexDelta[] {
  const added: NoteIndexEntry[] = [];
  const modified: IndexDelta[] = [];
  const removed: NoteIndexEntry[] = [];
  for (const path of new Set(paths)) {
    if (isIndexInfra(path)) continue;
    const known = indexEntryAt(manifest, path);
    const note = contents.get(path);
    if (!note) {
      if (known) removed.push(known);
      continue;
    }
    const entry = buildNoteIndexEntry(path, note.content, note.mtime);
    if (!known) added.push(entry);
    else if (known.hash !== entry.hash) modified.push({ type: 'modify', entry });
  }

  const gone = removed.map((old): IndexDelta => {
    const place = added.findIndex(({ hash }) => hash === old.hash);
    const [entry] = place < 0 ? [] : added.splice(place, 1);
    if (!entry) return { type: 'delete', path: old.path };
    const { summary, summaryHash = old.hash } = old;
    return {
      type: 'rename',
      from: old.path,
      entry: summary === undefined ? entry : { ...entry, summary, summaryHash },
    };
  });
  return [...gone, ...added.map((entry): IndexDelta => ({ type: 'add', entry })), ...modified];
}
