// The universes and vaults this person has known: `secondary-vaults.json` in the user data folder.

import { basename, resolve } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { createStateFile } from '#base/main/state-file.ts';
import type { RecentVault } from '#contract/channels/app.ts';
import type { DiscoveredUniverse } from './discovery.ts';
import { universeKey } from './markers.ts';

const file = createStateFile('secondary-vaults.json', parseVaults);

/** In the order in which they were added; a path is as it was stored, not always normalised. */
export function readSecondaryVaults(): RecentVault[] {
  return file.read() ?? [];
}

export function writeSecondaryVaults(vaults: readonly RecentVault[]): void {
  file.write({ vaults });
}

/** Reads, changes and writes in one go, so that no two changes cross. Returns the new list. */
export function updateSecondaryVaults(
  change: (vaults: RecentVault[]) => RecentVault[],
): RecentVault[] {
  const changed = change(readSecondaryVaults());
  writeSecondaryVaults(changed);
  return changed;
}

/** `absPath` becomes the vault opened last; a new one takes `name`. Returns the new list. */
export function noteVaultVisit(absPath: string, name = basename(absPath)): RecentVault[] {
  const lastOpenedAt = Date.now();
  const key = universeKey(absPath);
  const isVisited = (vault: RecentVault) => universeKey(vault.absPath) === key;
  return updateSecondaryVaults((vaults) =>
    vaults.some(isVisited)
      ? vaults.map((vault) => (isVisited(vault) ? { ...vault, lastOpenedAt } : vault))
      : [...vaults, { name, absPath, addedAt: lastOpenedAt, lastOpenedAt }],
  );
}

/** The same list when all that was found is known. */
export function mergeDiscoveredUniverses(
  vaults: RecentVault[],
  discovered: readonly DiscoveredUniverse[],
  addedAt: number,
): RecentVault[] {
  const known = new Set(vaults.map(({ absPath }) => resolve(absPath)));
  const added = discovered.filter(({ absPath }) => !known.has(resolve(absPath)));
  return added.length === 0 ? vaults : [...vaults, ...added.map((one) => ({ ...one, addedAt }))];
}

export function parseVaults(stored: unknown): RecentVault[] | undefined {
  const { vaults } = recordOf(stored);
  return Array.isArray(vaults) ? vaults.filter(isVault) : undefined;
}

function isVault(entry: unknown): entry is RecentVault {
  const { name, absPath } = recordOf(entry);
  return typeof name === 'string' && typeof absPath === 'string';
}
