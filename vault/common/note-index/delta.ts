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
 * `contents` has the text or the entry of each note, and nothing for one that is gone. A note is known to have moved, and keeps its
 * summary, when it left one place and came to another in the same batch.
 */
export function computeIndexDelta(
  manifest: NoteIndexManifest,
  paths: readonly string[],
  contents: ReadonlyMap<string, ReadNote | NoteIndexEntry | null | undefined>,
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
    const entry = 'hash' in note ? note : buildNoteIndexEntry(path, note.content, note.mtime);
    if (!known) added.push(entry);
    else if (known.hash !== entry.hash) modified.push({ type: 'modify', entry });
  }

  const arrived = Map.groupBy(added, ({ hash }) => hash);
  const moved = new Set<NoteIndexEntry>();
  const gone = removed.map((old): IndexDelta => {
    const entry = arrived.get(old.hash)?.shift();
    if (!entry) return { type: 'delete', path: old.path };
    moved.add(entry);
    const { summary, summaryHash = old.hash } = old;
    return {
      type: 'rename',
      from: old.path,
      entry: summary === undefined ? entry : { ...entry, summary, summaryHash },
    };
  });
  const stayed = added.filter((entry) => !moved.has(entry));
  return [...gone, ...stayed.map((entry): IndexDelta => ({ type: 'add', entry })), ...modified];
}

export function applyIndexDelta(
  manifest: NoteIndexManifest,
  deltas: readonly IndexDelta[],
  now = 0,
): NoteIndexManifest {
  if (deltas.length === 0) return manifest;
  const entries = { ...manifest.entries };
  for (const delta of deltas) {
    if (delta.type === 'delete') delete entries[delta.path];
    if (delta.type === 'rename') delete entries[delta.from];
    if (delta.type !== 'delete') entries[delta.entry.path] = delta.entry;
  }
  return { ...manifest, generatedAt: now, entries };
}
