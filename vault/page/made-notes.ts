// Notes that tools write at the user's word. What somebody saves again takes the place of what was saved
// before; every other note stays, and so does one that was changed meanwhile.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { releasedFromPrivate } from '../common/registry/kept-private.ts';
import type { WriteContext } from '../common/registry/write-context.ts';
import { replaceNote } from './change-note.ts';
import { isOvertaken } from './open-notes/file.ts';

export interface MadeNote {
  /** What it is: the same thing again has the same key. */
  key: string;
  /** Another number is added where something stands there already. */
  path: string;
  content: string;
  /** Notes whose text the model was given: it stays as private as they are. */
  madeFrom: readonly string[];
}

/** Answers the path of the note. Rejects when it could not be written. */
export function createMadeNotes(contextFor: (path: string) => WriteContext) {
  const written = new Map<string, { path: string; content: string }>();

  return async function save({ key, path, content, madeFrom }: MadeNote): Promise<string> {
    const { app, vault } = getOrvane() ?? {};
    if (!app?.info || !vault?.createNote || !vault.writeNote) throw new Error('IPC unavailable');
    const by = (path: string) => ({ ...contextFor(path), madeFrom });
    const last = written.get(key);
    const released = releasedFromPrivate(last?.content ?? ''); // the user's word changed no more
    const isReleased = last && (await vault.readSafe?.(last.path)) === released;
    const known = isReleased ? released : last?.content;
    const renewed =
      last &&
      (await replaceNote(last.path, content, known!, by(last.path)).catch((error) => {
        if (!isOvertaken(error)) throw error;
        return undefined;
      }));
    const note =
      renewed ??
      (await createInFreePlace(path, async (free) => {
        const { vaultRoot } = await app.info!();
        return vault.createNote!(free, content, by(free), { vaultId: vaultRoot });
      }));
    written.set(key, { path: note.path, content: note.content });
    return note.path;
  };
}

/** Under the first name that nothing else has. */
export async function createInFreePlace<Note>(
  path: string,
  create: (path: string) => Promise<Note>,
): Promise<Note> {
  for (let number = 1; ; number++) {
    try {
      return await create(number === 1 ? path : path.replace(/\.md$/, ` (${number}).md`));
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'WRITE_TARGET_EXISTS') throw error;
    }
  }
}
