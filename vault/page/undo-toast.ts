// Tells what was just done and offers to take it back.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { sayingUnderWay } from '#base/ui/under-way.ts';
import type { HistoryEntry } from '#contract/channels/vault.ts';
import { buildWriteContext } from '../common/registry/write-context.ts';

const UNDO_TOAST_MS = 8000;

export function showUndoToast({
  message,
  sub,
  undo,
}: {
  message: string;
  sub?: string;
  undo(): Promise<unknown>;
}): void {
  eventBus.emit('toast:success', {
    message,
    ...(sub !== undefined && { sub }),
    duration: UNDO_TOAST_MS,
    action: { label: translate('ui.undo'), onClick: () => void run() },
  });

  async function run(): Promise<void> {
    try {
      await sayingUnderWay(undo)();
      eventBus.emit('toast:info', { message: translate('ui.undone') });
    } catch (error) {
      const message = translate('ui.undoFailed');
      eventBus.emit('toast:error', { message, sub: ipcErrorMessage(error) });
    }
  }
}

/** Undoes the newest change of the history that `isMeant`. Throws when there is none. */
export async function undoLatestWrite(
  vault: NonNullable<PageBridge['vault']>,
  isMeant: (entry: HistoryEntry) => boolean,
): Promise<void> {
  const history = (await vault.writeHistory?.()) ?? [];
  const latest = history.find((entry) => entry.undoable && isMeant(entry)); // the last one first
  if (!latest || !vault.undoWrite) throw new Error(translate('ipcError.UNDO_NOT_FOUND'));
  const context = buildWriteContext('user', 'undo', latest.paths, { confirmed: true });
  await vault.undoWrite(latest.id, context);
}
