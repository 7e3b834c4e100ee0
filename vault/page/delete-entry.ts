// Deletes a note or a folder. Where no room is left for an undo, people may still make some.

import { translate } from '#base/page/i18n.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { createConfirmModal } from '#base/ui/confirm-dialog.ts';
import { displayName } from '../common/paths/entries.ts';
import { buildWriteContext, FOR_GOOD, TO_TRASH } from '../common/registry/write-context.ts';
import { vaultCall } from './open-notes/file.ts';

/** What can bring a deleted entry back: Orvane, only the system's trash, or nothing. */
export type WayBack = 'undo' | 'trash' | 'none';

/** Rejects when the entry is still there, as a note is that no longer holds what was `read`. */
export async function deleteEntry(path: string, tool: string, read?: string): Promise<WayBack> {
  const remove = vaultCall('deleteNote');
  const context = buildWriteContext('user', tool, [path], { confirmed: true });
  try {
    await remove(path, context, read === undefined ? undefined : { expectedContent: read });
    return 'undo';
  } catch (error) {
    const code = extractIpcErrorCode(error);
    if (code !== 'DISK_FULL' && code !== 'UNDO_TOO_LARGE') throw error;
    if (code === 'UNDO_TOO_LARGE') {
      if (!(await confirm('toTrash', path))) throw error;
      const trashed = remove(path, { ...context, reason: TO_TRASH });
      const isInTrash = await trashed.then(
        () => true,
        () => false, // not every disk has one
      );
      if (isInTrash) return 'trash';
    }
    if (!(await confirm('forGood', path))) throw error;
    await remove(path, { ...context, reason: FOR_GOOD });
    return 'none';
  }
}

async function confirm(how: 'toTrash' | 'forGood', path: string): Promise<boolean> {
  const dialog = createConfirmModal();
  const agreed = await dialog.ask({
    title: translate(`vaultOps.${how}Title`, { name: displayName(path) }),
    body: translate(`vaultOps.${how}Body`),
    okLabel: translate(`vaultOps.${how}`),
  });
  dialog.destroy();
  return agreed;
}
