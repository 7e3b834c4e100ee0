// Fixes the vault of this run: asks the disk what the decision needs, and applies it.

import { type Dirent, existsSync } from 'node:fs';
import { readdir, readFile, stat } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { messageOf } from '#base/common/message-of.ts';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { APP_FOLDER } from '#base/main/application.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { isSettingsFileDamaged, peekSetting } from '#base/main/settings/peek.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { hadNotes } from '../catalogue/store.ts';
import { isEmptyFolder } from '../emptied.ts';
import {
  bootVaultRoot,
  type MissingUniverse,
  resolveUniverseState,
  type UniverseResolution,
} from './decision.ts';
import { followMovedVault } from './former-place.ts';
import {
  isUniverseMaterialized,
  lastOpenedUniverse,
  recordUniverse,
  wasUniverseOpened,
} from './marker-file.ts';
import { setMissingUniverse } from './missing.ts';
import { backfillOnboardingMirrorSync, isOnboardingDone } from './onboarding-state.ts';
import { isForbiddenUniversePath, ORVANE_UNIVERSES_DIR } from './parent-folder.ts';
import { type PathFact, pathFactSync } from './path-fact.ts';
import { classifyVaultRoot, VAULT_ROOT_POLICY } from './root-policy.ts';

/** Creates a standalone vault at `path`, or at the default place, and answers where it is. */
export type EnsureStandalone = (path?: string) => Promise<string>;

/** Always gives a root, if need be one where nothing can be read or written. */
export async function openUniverse(ensureStandalone: EnsureStandalone): Promise<string> {
  const { root, missing } = await bootVaultRoot(resolveFromDisk(), {
    ensureStandalone,
    recordOpened: (path) => recordUniverse(path, true),
    isHealthy,
    iCloudCandidates,
    cacheDir: join(APP_FOLDER, 'vault-cache'),
    defaultStandalone: join(homedir(), 'Documents', 'ORVANE-Vault'),
    missingSentinel: userDataPath('universe-missing'),
    warn,
  });
  delete process.env.ORVANE_VAULT; // or a restart in another universe would come back to this one
  setMissingUniverse(missing);
  if (missing) {
    diagLog('storage', `univers introuvable (${missing.reason}) — assistant, rien créé`);
  } else {
    const onFailure = (error: unknown) => warn(`historique non suivi — ${messageOf(error)}`);
    await followMovedVault(root).catch(onFailure);
  }
  console.info('[orvane] VAULT_ROOT =', root);
  diagLog('storage', `universe=${universeIdFromPath(root)} vaultRoot=${root}`);
  return root;
}

function resolveFromDisk(): UniverseResolution {
  const envPath = readEnvPath();
  const { userPath, refused } = readSettingsPath();
  backfillOnboardingMirrorSync();
  return resolveUniverseState({
    envPath,
    userPath,
    refused,
    materialized: userPath !== undefined && isUniverseMaterialized(userPath),
    onboardingDone: isOnboardingDone(),
    fact: factOf,
  });
}

/** Where a universe was, an empty folder is what its disk left behind. */
function factOf(path: string): PathFact {
  const fact = pathFactSync(path);
  if (fact !== 'dir' || !isEmptyFolder(path)) return fact;
  return wasUniverseOpened(path) && hadNotes(path) ? 'unreadable' : fact;
}

function readEnvPath(): string | undefined {
  const wanted = process.env.ORVANE_VAULT;
  if (!wanted) return undefined;
  const path = resolve(wanted);
  if (isForbiddenUniversePath(path, ORVANE_UNIVERSES_DIR)) return undefined;
  const fact = pathFactSync(path);
  if (fact !== 'dir') warn(`ORVANE_VAULT : ${NO_FOLDER[fact]} — ${path}`);
  return path;
}

const NO_FOLDER = {
  absent: 'ce dossier n’existe pas',
  file: 'ce chemin n’est pas un dossier',
  unreadable: 'ce dossier est illisible',
};

/** The user's explicit choice, or the one that no vault policy lets through. */
function readSettingsPath(): { userPath?: string; refused?: MissingUniverse } {
  if (isSettingsFileDamaged()) {
    warn(`settings.json est illisible et reste tel quel — ${userDataPath('settings.json')}`);
  }
  const chosen = chosenVaultPath();
  if (chosen === undefined) return {};
  const path = resolve(chosen);
  const verdict = classifyVaultRoot(path, VAULT_ROOT_POLICY);
  if (verdict.ok) return { userPath: path };
  if (verdict.code === 'sensitive-vault-root') {
    warn('settings.data.vaultPath désigne un dossier sensible — ignoré.');
    return { refused: { path, reason: 'sensitive-vault-root' } };
  }
  warn('settings.data.vaultPath désigne le dossier parent des univers — ignoré.');
  return { refused: { path, reason: 'universes-root' } };
}

/**
 * A damaged file hides the choice, and a run that is killed right after a reset leaves none: an empty
 * vault in its place would look like lost notes.
 */
export function chosenVaultPath(): string | undefined {
  const isHidden = isSettingsFileDamaged() || !existsSync(userDataPath('settings.json'));
  const chosen = isHidden ? lastOpenedUniverse() : peekSetting('data', 'vaultPath');
  return typeof chosen === 'string' ? chosen.trim() || undefined : undefined;
}

/** A folder of Obsidian's in iCloud may list notes that have been evicted from this disk. */
async function isHealthy(folder: string): Promise<boolean> {
  try {
    const names = await readdir(folder);
    const note = names.find((name) => name.toLowerCase().endsWith('.md'));
    if (note === undefined) return names.length > 0;
    const path = join(folder, note);
    if (!(await stat(path)).isFile()) return false;
    new TextDecoder('utf-8', { fatal: true }).decode(await readFile(path));
    return true;
  } catch {
    return false;
  }
}

async function iCloudCandidates(): Promise<string[]> {
  const container = join(homedir(), 'Library/Mobile Documents/iCloud~md~obsidian/Documents');
  const entries: Dirent[] = await readdir(container, { withFileTypes: true }).catch(() => []);
  return entries
    .filter((entry) => entry.isDirectory() && !entry.name.startsWith('.'))
    .map((entry) => join(container, entry.name));
}

function warn(message: string): void {
  console.warn(`[orvane] ⚠ ${message}`);
}
