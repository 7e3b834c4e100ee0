// The note index as the cards use it: without the notes that came with Orvane.

import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { type NoteIndexManifest, shownTitle } from '#vault/common/note-index/model.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { createFolderRoles, type FolderRoles } from '../../../common/modules/lists.ts';
import type { HubOptions } from '../../options.ts';

export interface OwnNotes {
  manifest: NoteIndexManifest;
  entries: readonly NoteIndexEntry[];
  rolesOf: FolderRoles;
}

let latest: { of: NoteIndexManifest; notes: OwnNotes } | undefined;
/** Folders keep their meaning when notes change. */
const rolesOf = createFolderRoles();

/** As the note is called everywhere else. */
export function titleOf({ path, title }: Pick<NoteIndexEntry, 'path' | 'title'>, host: HubOptions) {
  const known = host.nodes.find(({ id }) => id === path)?.title || noteBaseName(path);
  return shownTitle({ title }, known);
}

/** Worked out once for each state of the index. Undefined until there is one. */
export function ownNotes(): OwnNotes | undefined {
  const index = getNoteIndexManifest();
  if (!index) return undefined;
  if (latest?.of === index) return latest.notes;
  const entries = Object.values(index.entries).filter(({ path }) => !isStarterOrTemplatePath(path));
  const kept = Object.fromEntries(entries.map((entry) => [entry.path, entry]));
  const notes = { manifest: { ...index, entries: kept }, entries, rolesOf };
  latest = { of: index, notes };
  return notes;
}
