// What changed in the vault, whoever changed it: the one place where parts of the page hear of it.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { VaultChangedPayload } from '#contract/channels/vault.ts';

/** Tells of notes that are new, changed or gone, our own changes included. Answers what ends it. */
export function onVaultChange(listener: (change: VaultChangedPayload) => void): () => void {
  let isOver = false;
  const unsubscribe = getOrvane()?.vault?.onChanged?.((change) => {
    // A task for each listener: a whole folder that arrives at once keeps no frame waiting.
    setTimeout(() => {
      if (!isOver) listener(change);
    });
  });
  return () => {
    isOver = true;
    unsubscribe?.();
  };
}
