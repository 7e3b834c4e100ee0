// The channels over the write registry's state.

import type { WriteContext } from '../write-context.ts';

export interface RegistryStatus {
  /**
   * `cause` is optional in both states, so the type also allows a blocked status that gives none.
   */
  state: 'ok' | 'blocked';
  cause?: string;
}

export interface RegistryChannels {
  'registry:status': () => RegistryStatus;
  'registry:resetLocalHistory': (context: WriteContext) => unknown;
}

export interface RegistryEvents {
  'registry:statusChanged': RegistryStatus;
}
