// The notes of the index that Kivo may see. Its own conversations are saved as notes too, with every
// question: what was worked out from the others holds on.

import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

let latest: { manifest: NoteIndexManifest; notes: readonly NoteIndexEntry[] } | undefined;

/** When one note changes, the others of the index stay the same objects. */
const isSeen = new WeakMap<NoteIndexEntry, boolean>();

/** The same list as long as none of them changes. */
export function seenNotes(manifest: NoteIndexManifest): readonly NoteIndexEntry[] {
  if (latest?.manifest === manifest) return latest.notes;
  const before = latest?.notes ?? [];
  const now = Object.values(manifest.entries).filter(mayBeSeen);
  const isSame = now.length === before.length && now.every((note, at) => note === before[at]);
  latest = { manifest, notes: isSame ? before : now };
  return latest.notes;
}

function mayBeSeen(note: NoteIndexEntry): boolean {
  const maySee = isSeen.get(note) ?? !isKivoBlindPath(note.path);
  isSeen.set(note, maySee);
  return maySee;
}
