// Which notes wait to be sorted: one answer for the review, and for all who say how many there are.

import { isMd, parentPath } from '#vault/common/paths/entries.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import { inboxDismissKey, isDiscarded } from '../../common/dismissals.ts';
import { readReviewDismissals } from '../dismissals.ts';

/** Those of `notes` that lie in the inbox, and that nobody has set aside or discarded. */
export async function notesToSort<Note extends { path: string; tags?: readonly string[] }>(
  notes: readonly Note[],
): Promise<Note[]> {
  const inbox = inboxFolder(await getVaultStructure());
  const { items } = readReviewDismissals();
  return notes.filter(
    ({ path, tags = [] }) =>
      parentPath(path) === inbox &&
      isMd(path) &&
      !isStarterOrTemplatePath(path) &&
      !Object.hasOwn(items, inboxDismissKey(path)) &&
      !isDiscarded(tags),
  );
}

/** In the whole vault; 0 while there is no index of it. */
export async function countNotesToSort(): Promise<number> {
  const { entries = {} } = getNoteIndexManifest() ?? {};
  return (await notesToSort(Object.values(entries))).length;
}
