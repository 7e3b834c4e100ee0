// The channels over the write registry's state.

import type { RegistryBlockCause, RegistryStatus } from '#vault/common/registry/refusals.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';

export interface HistoryReset {
  ok: true;
  /** Local records moved away from the undo store. */
  archived: number;
  /** What blocked the vault. */
  cause: RegistryBlockCause;
}

export interface RegistryChannels {
  'registry:status': () => RegistryStatus;
  'registry:resetLocalHistory': (context: WriteContext) => HistoryReset;
}

export interface RegistryEvents {
  'registry:statusChanged': RegistryStatus;
}
