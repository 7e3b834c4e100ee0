// Tells pages whether the vault accepts changes, and lets the user end a block.

import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToMain } from '#base/main/ipc/main-window.ts';
import { currentWriteContext, handleRegisteredWrite } from '../registry/call-context.ts';
import { getWriteRegistry } from '../registry/index.ts';

/** A block may end by itself, as when a sync brings the journal back. */
const LOOK_AGAIN_MS = 5000;

export function registerRegistryStateHandlers(vaultRoot: string): void {
  handleTyped('registry:status', () => getWriteRegistry(vaultRoot).status());
  handleRegisteredWrite('registry:resetLocalHistory', async () => {
    const reset = await getWriteRegistry(vaultRoot).resetLocalHistory(currentWriteContext());
    return { ok: true as const, ...reset };
  });
  let looking: NodeJS.Timeout | undefined;
  try {
    const registry = getWriteRegistry(vaultRoot);
    const look = () => void registry.status().catch(() => {}); // a lost disk: the next look tells
    registry.onStatus((status) => {
      clearInterval(looking);
      if (status.state === 'blocked') looking = setInterval(look, LOOK_AGAIN_MS).unref();
      pushToMain('registry:statusChanged', status);
    });
  } catch {
    // a vault that holds our own data takes no change: both channels say so
  }
}
