// Folders that can never become a vault: whoever holds the vault can read and change all of it.

import { homedir } from 'node:os';
import { dirname, isAbsolute, resolve } from 'node:path';
import { SENSITIVE_VAULT_ROOT_ERROR, UNIVERSES_ROOT_ERROR } from '#contract/error-codes.ts';
import { isForbiddenUniversePath, ORVANE_UNIVERSES_DIR } from './parent-folder.ts';
import { comparableForms, comparablePath, isStrictlyWithin, physicalForm } from './paths.ts';

/** Under ~/Library, real vaults live only inside these: iCloud Drive and the other clouds. */
const SYNC_CONTAINERS = ['Mobile Documents', 'CloudStorage'] as const;

export interface VaultRootPolicy {
  home: string;
  universesDir: string;
  platform?: NodeJS.Platform;
}

export type VaultRootVerdict =
  | { ok: true; path: string }
  | { ok: false; code: 'invalid' | 'universes-root' | 'sensitive-vault-root' };

/** The policy of this run. */
export const VAULT_ROOT_POLICY: VaultRootPolicy = {
  home: homedir(),
  universesDir: ORVANE_UNIVERSES_DIR,
};

export function classifyVaultRoot(candidate: unknown, policy: VaultRootPolicy): VaultRootVerdict {
  const text = typeof candidate === 'string' ? candidate.trim() : '';
  if (!isAbsolute(text)) return { ok: false, code: 'invalid' };
  const path = resolve(text);
  const { universesDir, home, platform = process.platform } = policy;
  if (isForbiddenUniversePath(path, universesDir, { platform })) {
    return { ok: false, code: UNIVERSES_ROOT_ERROR };
  }
  const homes = comparableForms(home, platform);
  const isSensitive = comparableForms(path, platform).some((form) =>
    isSensitiveForm(form, homes, platform),
  );
  return isSensitive ? { ok: false, code: SENSITIVE_VAULT_ROOT_ERROR } : { ok: true, path };
}

/** The resolved path of an allowed root. A refusal's message is its code. */
export function assertVaultRootAllowed(candidate: unknown, policy: VaultRootPolicy): string {
  const verdict = classifyVaultRoot(candidate, policy);
  if (!verdict.ok) throw new Error(verdict.code);
  return verdict.path;
}

/** True for a folder that really lies right below the universes' folder, existing or not. */
export function isDirectUniverseChild(
  path: unknown,
  universesDir: string,
  platform = process.platform,
): boolean {
  if (typeof path !== 'string' || !isAbsolute(path)) return false;
  const child = physicalForm(path);
  const parent = comparablePath(physicalForm(universesDir), platform);
  return (
    comparablePath(dirname(child), platform) === parent &&
    comparablePath(child, platform) !== parent
  );
}

function isSensitiveForm(
  target: string,
  homes: readonly string[],
  platform: NodeJS.Platform,
): boolean {
  const named = (name: string) => comparablePath(name, platform);
  if (target.split('/').includes('.ssh')) return true;
  return homes.some((home) => {
    if (target === home || isStrictlyWithin(home, target)) return true;
    if (!isStrictlyWithin(target, home)) return false;
    const below = target.slice(home.length).split('/').filter(Boolean);
    if (below.some((segment) => segment.startsWith('.'))) return true;
    if (below[0] === named('AppData')) return true;
    const isSynced =
      below.length >= 3 && SYNC_CONTAINERS.some((container) => below[1] === named(container));
    return below[0] === named('Library') && !isSynced;
  });
}
