// The index of all notes as the JSON of its file. It is written after each edit, when all but one of
// ten thousand entries are the old ones: their text is kept, in pieces that never become one text.

import { createSlices } from '#base/page/slices.ts';
import type { NoteIndexEntry } from '../../common/note-index/entry.ts';
import type { NoteIndexManifest } from '../../common/note-index/model.ts';

const PIECE_ENTRIES = 128;

interface Piece {
  entries: readonly NoteIndexEntry[];
  json: Blob;
}

/** Answers a function that remembers the pieces of its last answer. */
export function createManifestJson(): (manifest: NoteIndexManifest) => Promise<Blob> {
  /** By their first entries. */
  let known = new Map<NoteIndexEntry, Piece>();

  return async ({ entries, ...about }) => {
    const pieces = new Map<NoteIndexEntry, Piece>();
    const breathe = createSlices();
    for (const group of groupsOf(Object.values(entries), (entry) => known.has(entry))) {
      const [first] = group as [NoteIndexEntry];
      const old = known.get(first);
      pieces.set(first, old && isSame(old.entries, group) ? old : makePiece(group));
      await breathe();
    }
    known = pieces;
    const list = [...pieces.values()].flatMap(({ json }, at) => (at === 0 ? json : [',', json]));
    return new Blob([JSON.stringify(about).slice(0, -1), ',"entries":{', ...list, '}}']);
  };
}

/** Small groups that begin where they began before, so that one change leaves the others alone. */
function groupsOf(
  entries: readonly NoteIndexEntry[],
  isStart: (entry: NoteIndexEntry) => boolean,
): NoteIndexEntry[][] {
  const groups: NoteIndexEntry[][] = [];
  for (const entry of entries) {
    const last = groups.at(-1);
    if (last && last.length < PIECE_ENTRIES && !isStart(entry)) last.push(entry);
    else groups.push([entry]);
  }
  return groups;
}

function makePiece(entries: readonly NoteIndexEntry[]): Piece {
  const members = entries.map((entry) => `${JSON.stringify(entry.path)}:${JSON.stringify(entry)}`);
  return { entries, json: new Blob([members.join(',')]) };
}

function isSame(a: readonly NoteIndexEntry[], b: readonly NoteIndexEntry[]): boolean {
  return a.length === b.length && a.every((entry, at) => entry === b[at]);
}
