// Notes that tools write at the user's word. What somebody saves again takes the place of what was saved
// before; every other note stays, and so does one that was changed meanwhile.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { WriteContext } from '../common/registry/write-context.ts';

export interface MadeNote {
  /** What it is: the same thing again has the same key. */
  key: string;
  /** Another number is added where something stands there already. */
  path: string;
  content: string;
}

/** Answers the path of the note. Rejects when it could not be written. */
export function createMadeNotes(contextFor: (path: string) => WriteContext) {
  const written = new Map<string, { path: string; content: string }>();

  return async function save({ key, path, content }: MadeNote): Promise<string> {
    const { vault } = getOrvane() ?? {};
    if (!vault?.createNote || !vault.writeNote) throw new Error('IPC unavailable');
    const last = written.get(key);
    const isLastWhole = last && (await vault.readSafe?.(last.path)) === last.content;
    const note = isLastWhole
      ? await vault.writeNote(last.path, content, contextFor(last.path))
      : await createInFreePlace(vault.createNote, path, content, contextFor);
    written.set(key, { path: note.path, content: note.content });
    return note.path;
  };
}

type CreateNote = NonNullable<
  NonNullable<NonNullable<ReturnType<typeof getOrvane>>['vault']>['createNote']
>;

async function createInFreePlace(
  create: CreateNote,
  path: string,
  content: string,
  contextFor: (path: string) => WriteContext,
): ReturnType<CreateNote> {
  for (let number = 1; ; number++) {
    const free = number === 1 ? path : path.replace(/\.md$/, ` (${number}).md`);
    try {
      return await create(free, content, contextFor(free));
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'WRITE_TARGET_EXISTS') throw error;
    }
  }
}
