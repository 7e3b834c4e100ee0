// The vault of those who have none yet: where it lies, and the folders that it begins with.

import { existsSync } from 'node:fs';
import { readdir, rm, rmdir } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { systemWriteContext } from '../../common/registry/write-context.ts';
import { getWriteRegistry } from '../registry/index.ts';
import { materializeFolders } from './folders.ts';
import { isOnboardingDone } from './onboarding-state.ts';
import { assertNotUniversesRoot, ORVANE_UNIVERSES_DIR } from './parent-folder.ts';

/** As the page proposes them in French for the automatic style: the two change together. */
export const DEFAULT_VAULT_FOLDERS = [
  '00. Inbox',
  '01. Knowledge',
  '02. Projects',
  '03. Areas',
  '04. Journal',
  '01. Knowledge/Bibliothèque',
  '01. Knowledge/Sources',
] as const;

/** Before universes had a folder of their own, vaults lay here; they stay where they are. */
const FORMER_VAULTS = ['ORVANE-Vault', 'ULMAR-Vault'];

export function defaultStandaloneVaultPath(): string {
  const former = FORMER_VAULTS.map((name) => join(homedir(), 'Documents', name));
  return former.find((path) => existsSync(path)) ?? join(ORVANE_UNIVERSES_DIR, 'ORVANE-Vault');
}

/** Nobody asked for it: a run needs some vault, before its user has one. */
let provisional: string | undefined;

/** Creates the vault where it is missing and answers its folder. Throws when it cannot be made. */
export async function ensureStandaloneVaultExists(customPath?: string): Promise<string> {
  const path = customPath?.trim() ? resolve(customPath.trim()) : defaultStandaloneVaultPath();
  assertNotUniversesRoot(path, ORVANE_UNIVERSES_DIR);
  // One of an earlier start whose first run was broken off is still nobody's.
  const isNobodys = !customPath?.trim() && (!existsSync(path) || !isOnboardingDone());
  const { root } = await scaffoldVaultStructure(path);
  if (isNobodys) provisional = root;
  return root;
}

/** For whoever goes on in a universe of their own. With anything in it that is not ours, it stays. */
export async function removeProvisionalVault(): Promise<void> {
  if (provisional === undefined) return;
  const root = provisional;
  const entries = await readdir(root);
  const ours = new Set(DEFAULT_VAULT_FOLDERS.map((folder) => folder.split('/')[0]!));
  if (!entries.every((name) => name === '.orvane' || ours.has(name))) return;
  // Whoever has worked in it has left more than the record of its folders.
  if ((await readdir(join(root, '.orvane'))).some((name) => name !== 'journal')) return;
  // A folder that holds anything refuses to go, even if it came a moment ago.
  for (const folder of DEFAULT_VAULT_FOLDERS.toReversed()) await removeEmptyFolder(root, folder);
  if ((await readdir(root)).some((name) => name !== '.orvane')) return;
  await rm(join(root, '.orvane'), { recursive: true, force: true });
  await removeEmptyFolder(root);
}

async function removeEmptyFolder(...path: string[]): Promise<void> {
  await rmdir(join(...path)).catch(() => {}); // gone, or in use
}

export interface ScaffoldOptions {
  folders?: readonly string[];
  /** Also lays folders into a vault that holds something. */
  force?: boolean;
}

/** A folder that holds anything but hidden entries is left as it is. */
export async function scaffoldVaultStructure(
  path: string,
  { folders = DEFAULT_VAULT_FOLDERS, force = false }: ScaffoldOptions = {},
): Promise<{ root: string; scaffolded: boolean; folders: string[] }> {
  const root = resolve(path);
  const registry = getWriteRegistry(root);
  const context = systemWriteContext('vault-scaffold', [root, ...folders]);
  await registry.initializeRoot(context);
  if (!force && !(await isVaultDirEmpty(root))) return { root, scaffolded: false, folders: [] };
  const made = await materializeFolders(registry, root, folders, 'vault-scaffold', context);
  return { root, scaffolded: made.createdFolders.length > 0, folders: made.createdFolders };
}

/** A folder that cannot be listed for a moment may be full: only a missing one counts as empty. */
async function isVaultDirEmpty(root: string): Promise<boolean> {
  try {
    return (await readdir(root)).every((name) => name.startsWith('.'));
  } catch (error) {
    return isMissingPath(error);
  }
}
