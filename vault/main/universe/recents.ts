// The universes and vaults this person has known: `secondary-vaults.json` in the user data folder.

import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { replaceFileSync } from '#base/main/replace-sync.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { universeKey } from './markers.ts';

export interface SecondaryVault {
  name: string;
  /** As it was stored: not always normalised. */
  absPath: string;
  /** Milliseconds since the epoch, as `lastOpenedAt`. */
  addedAt?: number;
  lastOpenedAt?: number;
}

/** In the order in which they were added; none when the file is missing or damaged. */
export function readSecondaryVaults(): SecondaryVault[] {
  try {
    const text = readFileSync(userDataPath('secondary-vaults.json'), 'utf8');
    const { vaults } = JSON.parse(text) as { vaults: unknown };
    return Array.isArray(vaults) ? vaults.filter(isVault) : [];
  } catch {
    return [];
  }
}

export function writeSecondaryVaults(vaults: readonly SecondaryVault[]): void {
  replaceFileSync(userDataPath('secondary-vaults.json'), JSON.stringify({ vaults }, null, 2));
}

/** Reads, changes and writes in one go, so that no two changes cross. Returns the new list. */
export function updateSecondaryVaults(
  change: (vaults: SecondaryVault[]) => SecondaryVault[],
): SecondaryVault[] {
  const changed = change(readSecondaryVaults());
  writeSecondaryVaults(changed);
  return changed;
}

/** `absPath` becomes the vault opened last; a new one takes `name`. Returns the new list. */
export function noteVaultVisit(absPath: string, name = basename(absPath)): SecondaryVault[] {
  const lastOpenedAt = Date.now();
  const key = universeKey(absPath);
  const isVisited = (vault: SecondaryVault) => universeKey(vault.absPath) === key;
  return updateSecondaryVaults((vaults) =>
    vaults.some(isVisited)
      ? vaults.map((vault) => (isVisited(vault) ? { ...vault, lastOpenedAt } : vault))
      : [...vaults, { name, absPath, addedAt: lastOpenedAt, lastOpenedAt }],
  );
}

function isVault(entry: unknown): entry is SecondaryVault {
  const { name, absPath } = (entry ?? {}) as Record<string, unknown>;
  return typeof name === 'string' && typeof absPath === 'string';
}
