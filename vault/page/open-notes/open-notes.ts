// The notes that panes show or that still wait to be written, each once.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { isSameOrUnder, rebasePath } from '../../common/paths/entries.ts';
import { onVaultChange } from '../vault-changes.ts';
import { withLateDrafts } from './late-drafts.ts';
import { rememberPlaces } from './new-place.ts';
import { OpenNote } from './saving.ts';

/** Two have one path for a while where a note was moved to a place that was opened already. */
const notes = new Set<OpenNote>();
let isListening = false;

/** The one state of a note, whichever panes show it. */
export function openNote(id: string): OpenNote {
  listen();
  for (const note of notes) if (note.isDone) notes.delete(note);
  const note = [...notes].find((known) => known.id === id) ?? new OpenNote(id);
  notes.add(note);
  return note;
}

/** Resolves when all that was typed is written, or could not be. Never rejects. */
export async function flushAllNoteSurfaces(): Promise<void> {
  await Promise.all([...notes].map((note) => note.flush()));
}

/** The same for one note: whoever reads it then has what is being typed, too. */
export async function flushNote(id: string): Promise<void> {
  await Promise.all([...notes].filter((note) => note.id === id).map((note) => note.flush()));
}

/** Writes what an earlier run of the application did not live to write. */
export async function restoreDrafts(): Promise<void> {
  const drafts = (await getOrvane()?.vault?.drafts?.()) ?? [];
  for (const { path, ...draft } of await withLateDrafts(drafts)) void openNote(path).restore(draft);
}

function listen(): void {
  if (isListening) return;
  isListening = true;
  const retry = () => {
    for (const note of notes) note.retry();
  };
  for (const event of ['beforeunload', 'pagehide']) {
    window.addEventListener(event, () => {
      for (const note of notes) note.sendLastWords();
    });
  }
  onVaultChange(({ added, changed, removed }) => {
    rememberPlaces(added, removed);
    const [found, gone] = [new Set([...added, ...changed]), new Set(removed)];
    for (const note of notes) {
      if (found.has(note.id)) note.read().catch(() => {}); // gone again, or on its way: what one sees stays
      if (gone.has(note.id) && !note.isDone) void note.lookElsewhere().catch(() => {}); // the vault is away
    }
    if (removed.length > 0) retry(); // there may be room again
  });
  getOrvane()?.registry?.onStatusChanged?.(({ state }) => {
    if (state === 'ok') retry();
  });
  window.addEventListener('focus', retry); // as after making room on a full disk
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    for (const note of notes) {
      const path = rebasePath(note.id, oldPath, newPath);
      if (path !== undefined) note.moveTo(path);
    }
  });
  onPageEvent('orvane:note-deleted', ({ path }) => {
    for (const note of notes) if (isSameOrUnder(note.id, path)) note.drop();
  });
}
