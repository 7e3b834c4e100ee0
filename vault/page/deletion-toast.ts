// Tells that notes were deleted, offers to bring them back, and says when they are still online.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { tellPage } from '#base/page/page-events.ts';
import { showUndoToast } from './undo-toast.ts';

/** A state that does not come in time holds up no notice. */
const PATIENCE_MS = 500;
/** As many as are asked about at once. */
const MOST_PATHS = 5000;
const TOAST_MS = 12_000;

export interface Deletion {
  message: string;
  /** What is gone, with every note in it. */
  paths: readonly string[];
  /** Left out for what is gone for good. */
  undo?: (() => Promise<unknown>) | undefined;
}

export async function tellDeletion({ message, paths, undo }: Deletion): Promise<void> {
  const warning = (await isOnline(paths)) && {
    sub: translate('vaultOps.stillOnline'),
    more: {
      label: translate('vaultOps.seeSites'),
      onClick: () => tellPage('orvane:settings-open', { anchor: 'publish' }),
    },
  };
  if (undo) showUndoToast({ message, undo, ...warning });
  else
    eventBus.emit('toast:success', { message, ...(warning && { ...warning, duration: TOAST_MS }) });
}

async function isOnline(paths: readonly string[]): Promise<boolean> {
  const statusOf = getOrvane()?.publish?.hostedStatus;
  if (!statusOf) return false;
  const asked = async () => {
    for (let at = 0; at < paths.length; at += MOST_PATHS) {
      const sites = await statusOf(paths.slice(at, at + MOST_PATHS));
      if (Object.values(sites).some(Boolean)) return true;
    }
    return false;
  };
  return Promise.race([
    asked().catch(() => false),
    new Promise<false>((resolve) => setTimeout(resolve, PATIENCE_MS, false)),
  ]);
}
