// Tells pages whether the vault accepts changes, and lets the user end a block.

import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToMain } from '#base/main/ipc/main-window.ts';
import { currentWriteContext, handleRegisteredWrite } from '../registry/call-context.ts';
import { getWriteRegistry } from '../registry/index.ts';

export function registerRegistryStateHandlers(vaultRoot: string): void {
  handleTyped('registry:status', () => getWriteRegistry(vaultRoot).status());
  handleRegisteredWrite('registry:resetLocalHistory', async () => {
    const reset = await getWriteRegistry(vaultRoot).resetLocalHistory(currentWriteContext());
    return { ok: true as const, ...reset };
  });
  try {
    getWriteRegistry(vaultRoot).onStatus((status) => pushToMain('registry:statusChanged', status));
  } catch {
    // a vault that holds our own data takes no change: both channels say so
  }
}
