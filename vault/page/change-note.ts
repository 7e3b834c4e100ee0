// How Orvane changes notes that exist: what somebody wrote there meanwhile stays, on the disk and in an
// open editor.

import type { WrittenNote } from '#contract/channels/vault.ts';
import type { WriteContext } from '../common/registry/write-context.ts';
import { isOvertaken, readNoteIfThere, vaultCall } from './open-notes/file.ts';
import { flushNote } from './open-notes/open-notes.ts';

/** Somebody may write in a note again and again. */
const MOST_TRIES = 4;

/** Adds to what the note holds by now. False when there was nothing to change, or no such note. */
export function changeNote(
  path: string,
  change: (text: string) => string,
  context: WriteContext,
): Promise<boolean> {
  return onNewestText(async () => {
    const text = await readNoteIfThere(path);
    if (text === undefined) return false;
    const changed = change(text);
    if (changed === text) return false;
    await vaultCall('writeNote')(path, changed, context, { expectedContent: text });
    return true;
  });
}

/** Does `attempt` again, on what it reads then, as long as somebody else was faster. */
export async function onNewestText<Result>(attempt: () => Promise<Result>): Promise<Result> {
  for (let tries = 1; ; tries++) {
    try {
      return await attempt();
    } catch (error) {
      if (!isOvertaken(error) || tries === MOST_TRIES) throw error;
    }
  }
}

/**
 * Puts another text in the place of a whole note. Refused when that no longer is what was `read`, or when
 * something else is being typed there.
 */
export async function replaceNote(
  path: string,
  text: string,
  read: string,
  context: WriteContext,
): Promise<WrittenNote> {
  await flushNote(path);
  return vaultCall('writeNote')(path, text, context, { expectedContent: read });
}
