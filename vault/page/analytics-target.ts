// Which vault the hub's figures are about: the open one, or one that is connected to be read.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { analyticsCacheKey, PRIMARY_VAULT_KEY } from './analytics.ts';
import { type KnownVault, listKnownVaults } from './known-vaults.ts';

/** Absolute path; null for the open vault. */
export function getHubAnalyticsTarget(): string | null {
  const stored = readStoredString('HUB_ACTIVE_ANALYTICS');
  return stored && stored !== PRIMARY_VAULT_KEY ? stored : null;
}

export function setHubAnalyticsTarget(path: string | null): void {
  writeStoredString('HUB_ACTIVE_ANALYTICS', analyticsCacheKey(path));
}

/** The vaults that stay. If the figures were about the forgotten one, they are about the open one. */
export async function forgetSecondaryVault(path: string): Promise<KnownVault[]> {
  const remove = getOrvane()?.app?.removeSecondaryVault;
  if (remove) {
    await remove(path);
    if (getHubAnalyticsTarget() === path) setHubAnalyticsTarget(null);
  }
  return listKnownVaults();
}
