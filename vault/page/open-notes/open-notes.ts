// The notes that panes show or that still wait to be written, each once.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { onVaultChange } from '../vault-changes.ts';
import { rememberPlaces } from './new-place.ts';
import { OpenNote } from './saving.ts';

const notes = new Map<string, OpenNote>();
let isListening = false;

/** The one state of a note, whichever panes show it. */
export function openNote(id: string): OpenNote {
  listen();
  for (const [path, note] of notes) if (note.isDone) notes.delete(path);
  let note = notes.get(id);
  if (!note) notes.set(id, (note = new OpenNote(id)));
  return note;
}

/** Resolves when all that was typed is written, or could not be. Never rejects. */
export async function flushAllNoteSurfaces(): Promise<void> {
  await Promise.all([...notes.values()].map((note) => note.flush()));
}

/** Writes what an earlier run of the application did not live to write. */
export async function restoreDrafts(): Promise<void> {
  const drafts = (await getOrvane()?.vault?.drafts?.()) ?? [];
  for (const { path, text, seen } of drafts) void openNote(path).restore({ text, seen });
}

function listen(): void {
  if (isListening) return;
  isListening = true;
  const retry = () => {
    for (const note of notes.values()) note.retry();
  };
  for (const event of ['beforeunload', 'pagehide']) {
    window.addEventListener(event, () => {
      for (const note of notes.values()) note.sendLastWords();
    });
  }
  onVaultChange(({ added, changed, removed }) => {
    rememberPlaces(added, removed);
    for (const path of [...added, ...changed]) {
      notes
        .get(path)
        ?.read()
        .catch(() => {}); // gone again, or on its way: what one sees stays
    }
    for (const path of removed) {
      const note = notes.get(path);
      if (note && !note.isDone) void note.lookElsewhere().catch(() => {}); // the vault is away
    }
    if (removed.length > 0) retry(); // there may be room again
  });
  getOrvane()?.registry?.onStatusChanged?.(({ state }) => {
    if (state === 'ok') retry();
  });
  window.addEventListener('focus', retry); // as after making room on a full disk
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    for (const [path, note] of affected(oldPath)) {
      const target = newPath + path.slice(oldPath.length);
      notes.delete(path);
      const there = notes.get(target);
      if (!there) notes.set(target, note);
      else if (note.isDirty) void there.restore(note.draft);
      note.moveTo(target);
    }
  });
  onPageEvent('orvane:note-deleted', ({ path }) => {
    for (const [, note] of affected(path)) note.drop();
  });
}

/** The note itself, or every note of a folder. */
function affected(path: string): [string, OpenNote][] {
  return [...notes].filter(([id]) => id === path || id.startsWith(`${path}/`));
}
