// Notes that tools write at the user's word. What somebody saves again takes the place of what was saved
// before; every other note stays, and so does one that was changed meanwhile.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { WrittenNote } from '#contract/channels/vault.ts';
import { withoutMd } from '../common/paths/entries.ts';
import { keptPrivate, releasedFromPrivate } from '../common/registry/kept-private.ts';
import { buildWriteContext, type WriteContext } from '../common/registry/write-context.ts';
import { replaceNote } from './change-note.ts';
import { isOvertaken } from './open-notes/file.ts';
import { findPrivateSource } from './private-sources.ts';

export interface MadeNote {
  /** What it is: the same thing again has the same key. */
  key: string;
  /** Another number is added where something stands there already. */
  path: string;
  content: string;
  /** Notes whose text the model was given: it stays as private as they are. */
  madeFrom: readonly string[];
}

interface SavedNote {
  path: string;
  content: string;
  /** The private note of which it is made, whatever the user then said about publishing. */
  source: string | undefined;
}

/** Answers the path of the note. Rejects when it could not be written. */
export function createMadeNotes(contextFor: (path: string) => WriteContext) {
  const written = new Map<string, SavedNote>();

  return async function save({ key, path, content, madeFrom }: MadeNote): Promise<string> {
    const { app, vault } = getOrvane() ?? {};
    if (!app?.info || !vault?.createNote || !vault.writeNote) throw new Error('IPC unavailable');
    const by = (path: string) => ({ ...contextFor(path), madeFrom });
    const source = await findPrivateSource(madeFrom);
    const last = written.get(key);
    const renewed =
      last &&
      (await renew(last, { content, source }, by(last.path)).catch((error) => {
        if (!isOvertaken(error)) throw error;
        return undefined;
      }));
    const note =
      renewed ??
      (await createInFreePlace(path, async (free) => {
        const { vaultRoot } = await app.info!();
        return vault.createNote!(free, content, by(free), { vaultId: vaultRoot });
      }));
    written.set(key, { path: note.path, content: note.content, source });
    return note.path;
  };
}

/** It may be made of other notes now, and is as private as they are. What the user allowed holds on. */
async function renew(
  last: SavedNote,
  { content, source }: Pick<SavedNote, 'content' | 'source'>,
  by: WriteContext,
): Promise<WrittenNote> {
  const { path } = last;
  const released = releasedFromPrivate(last.content);
  const isReleased = (await getOrvane()?.vault?.readSafe?.(path)) === released;
  const known = isReleased ? released : last.content;
  if (source !== undefined && !(isReleased && source === last.source)) {
    return replaceNote(path, keptPrivate(content, source), known, by);
  }
  if (isReleased) return replaceNote(path, content, known, by);
  // A note that Orvane writes anew keeps its mark: only the user lets it go.
  const byUser = buildWriteContext('user', by.tool, [path]);
  const open = await replaceNote(path, released, known, byUser);
  return replaceNote(path, content, open.content, by);
}

/** Under the first name that nothing else has. */
export async function createInFreePlace<Note>(
  path: string,
  create: (path: string) => Promise<Note>,
): Promise<Note> {
  for (let number = 1; ; number++) {
    try {
      return await create(number === 1 ? path : `${withoutMd(path)} (${number}).md`);
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'WRITE_TARGET_EXISTS') throw error;
    }
  }
}
