// Deletes a note or a folder. Where no room is left for an undo, people may still make some.

import { translate } from '#base/page/i18n.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { createConfirmModal } from '#base/ui/confirm-dialog.ts';
import { displayName } from '../common/paths/entries.ts';
import { buildWriteContext, FOR_GOOD } from '../common/registry/write-context.ts';
import { vaultCall } from './open-notes/file.ts';

/**
 * True when the entry can be brought back. Rejects when it is still there, as a note is that no longer
 * holds what was `read`.
 */
export async function deleteEntry(path: string, tool: string, read?: string): Promise<boolean> {
  const remove = vaultCall('deleteNote');
  const context = buildWriteContext('user', tool, [path], { confirmed: true });
  try {
    await remove(path, context, read === undefined ? undefined : { expectedContent: read });
    return true;
  } catch (error) {
    const hasNoRoom = ['DISK_FULL', 'UNDO_TOO_LARGE'].includes(extractIpcErrorCode(error) ?? '');
    if (!hasNoRoom || !(await confirmForGood(path))) throw error;
    await remove(path, { ...context, reason: FOR_GOOD });
    return false;
  }
}

async function confirmForGood(path: string): Promise<boolean> {
  const dialog = createConfirmModal();
  const agreed = await dialog.ask({
    title: translate('vaultOps.forGoodTitle', { name: displayName(path) }),
    body: translate('vaultOps.forGoodBody'),
    okLabel: translate('vaultOps.forGood'),
  });
  dialog.destroy();
  return agreed;
}
