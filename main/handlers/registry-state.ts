// Tells pages whether the vault accepts changes, and lets the user end a block.

import { handleTyped } from '../lib/ipc/handle-typed.ts';
import { pushToMain } from '../lib/ipc/main-window.ts';
import { currentWriteContext, handleRegisteredWrite } from '../lib/registry/call-context.ts';
import { getWriteRegistry } from '../lib/registry/index.ts';

/** Throws, with both channels in place, when the registry refuses the vault. */
export function registerRegistryStateHandlers(vaultRoot: string): void {
  handleTyped('registry:status', () => getWriteRegistry(vaultRoot).status());
  handleRegisteredWrite('registry:resetLocalHistory', async () => {
    const reset = await getWriteRegistry(vaultRoot).resetLocalHistory(currentWriteContext());
    return { ok: true as const, ...reset };
  });
  getWriteRegistry(vaultRoot).onStatus((status) => pushToMain('registry:statusChanged', status));
}
