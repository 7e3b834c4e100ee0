// Which vault an analysis may look at: the open one, or another that the user let the application use.

import { stat } from 'node:fs/promises';
import { isAbsolute, resolve } from 'node:path';
import { assertNotUniversesRoot, ORVANE_UNIVERSES_DIR } from '../universe/parent-folder.ts';
import { canonicalVaultKey, isVaultRootApproved } from '../universe/vault-root.ts';

/** Message of the refusal; pages know it by this text. */
const ANALYTICS_TARGET_NOT_ALLOWED = 'analytics-target-not-allowed';

/** No page learns the names of notes in any folder it likes. An empty `path` is the open vault. */
export async function resolveAnalyticsRoot(vaultRoot: string, path: unknown): Promise<string> {
  if (path === undefined || path === null || path === '') return vaultRoot;
  if (typeof path !== 'string') throw new Error('invalid vaultPath');
  if (!isAbsolute(path)) throw new Error('vaultPath must be absolute');
  const root = resolve(path);
  assertNotUniversesRoot(root, ORVANE_UNIVERSES_DIR);
  if (canonicalVaultKey(root) === canonicalVaultKey(vaultRoot)) return vaultRoot;
  // The recent vaults do not count: a page writes that list without asking anybody.
  if (!isVaultRootApproved(root)) throw new Error(ANALYTICS_TARGET_NOT_ALLOWED);
  if (!(await stat(root)).isDirectory()) throw new Error('vaultPath is not a directory');
  return root;
}
