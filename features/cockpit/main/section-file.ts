// Changes a note of which the application owns sections: read, changed and written in one turn.

import { toIpcError } from '#base/main/ipc/errors.ts';
import { currentWriteContext } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';

/** Thrown by `change` when the note is not to be touched; its message is the reason that the page gets. */
export class NotChanged extends Error {}

/** `change` gets an empty text when there is no note yet. A note that cannot be read stays as it is. */
export async function changeNote(
  vaultRoot: string,
  path: string,
  change: (text: string) => string,
): Promise<{ ok: true } | { ok: false; reason: string }> {
  try {
    const context = currentWriteContext();
    await getWriteRegistry(vaultRoot).update(path, change, context, { create: true });
    return { ok: true };
  } catch (error) {
    if (error instanceof NotChanged) return { ok: false, reason: error.message };
    return { ok: false, reason: toIpcError(error, path).code };
  }
}
