// What tests of pages need of a vault.

import type { VaultChangedPayload } from '#contract/channels/vault.ts';

/** A message of the vault that says no more than `change`. */
export function vaultChange(change: Partial<VaultChangedPayload>): VaultChangedPayload {
  const { added = [], changed = [], removed = [] } = change;
  const paths = [...added, ...changed, ...removed];
  return { paths, added, changed, removed, arrived: added, titles: {}, ts: 0, ...change };
}
