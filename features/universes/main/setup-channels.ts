// Choosing and preparing a vault other than the open one; it opens at the next start.

import { readdir, stat } from 'node:fs/promises';
import { basename, dirname, isAbsolute, resolve } from 'node:path';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { relaunchApp } from '#base/main/lifecycle/end.ts';
import { SENSITIVE_VAULT_ROOT_ERROR, UNIVERSES_ROOT_ERROR } from '#contract/error-codes.ts';
import type { Shell } from '#shell/types.ts';
import { currentWriteContext, handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { discoverUniverses } from '#vault/main/universe/discovery.ts';
import { materializeFolders } from '#vault/main/universe/folders.ts';
import {
  isForbiddenUniversePath,
  ORVANE_UNIVERSES_DIR,
} from '#vault/main/universe/parent-folder.ts';
import { pathFactSync } from '#vault/main/universe/path-fact.ts';
import { noteVaultVisit, readSecondaryVaults } from '#vault/main/universe/recents.ts';
import { assertVaultRootAllowed, VAULT_ROOT_POLICY } from '#vault/main/universe/root-policy.ts';
import { defaultStandaloneVaultPath } from '#vault/main/universe/standalone.ts';
import {
  isAllowedVaultRoot,
  notePickedChildCreated,
  rememberPickedVaultParent,
  rememberPickedVaultRoot,
} from '#vault/main/universe/vault-root.ts';
import { pickerLabels } from './picker-labels.ts';

export function registerVaultSetupHandlers(shell: Pick<Shell, 'pickPaths'>): void {
  handleTyped('vault:getDefaultStandalonePath', defaultStandaloneVaultPath);
  handleTyped('vault:getUniversesDir', () => ORVANE_UNIVERSES_DIR);
  handleTyped('vault:inspectPath', (_event, path) => inspectPath(path));

  handleTyped('vault:pickStandaloneFolder', async ({ window }, hint) => {
    const labels = pickerLabels('standalone', hint);
    const startIn = defaultStandaloneVaultPath();
    const [picked] = await shell.pickPaths({ kind: 'folder', startIn, ...labels }, window);
    if (picked === undefined) return null;
    const path = resolve(picked);
    if (isForbiddenUniversePath(path, ORVANE_UNIVERSES_DIR)) {
      const universes = await discoverUniverses(ORVANE_UNIVERSES_DIR);
      return { error: UNIVERSES_ROOT_ERROR, universes };
    }
    if (!isAllowedVaultRoot(path)) return { error: SENSITIVE_VAULT_ROOT_ERROR };
    rememberPickedVaultRoot(path);
    return { path };
  });

  handleTyped('vault:pickParentFolder', async ({ window }, hint) => {
    const labels = pickerLabels('parent', hint);
    const isThere = pathFactSync(ORVANE_UNIVERSES_DIR) === 'dir'; // it is never made for a dialog
    const startIn = isThere ? ORVANE_UNIVERSES_DIR : dirname(ORVANE_UNIVERSES_DIR);
    const [picked] = await shell.pickPaths({ kind: 'folder', startIn, ...labels }, window);
    if (picked === undefined) return null;
    const path = resolve(picked);
    rememberPickedVaultParent(path);
    return { path };
  });

  handleRegisteredWrite('vault:initStandaloneStructure', async (_event, absPath, folders) => {
    if (typeof absPath !== 'string' || absPath.trim() === '') throw new Error('absPath required');
    if (!isAbsolute(absPath.trim())) throw new Error('absPath must be absolute');
    // Nothing is written before these: no other check stands between a page and this folder.
    const root = assertVaultRootAllowed(absPath, VAULT_ROOT_POLICY);
    if (!Array.isArray(folders)) throw new Error('folders must be an array');
    const existedBefore = pathFactSync(root) !== 'absent';
    const registry = getWriteRegistry(root);
    await registry.initializeRoot(currentWriteContext());
    const made = await materializeFolders(registry, root, folders, 'vault:initStandaloneStructure');
    notePickedChildCreated(root, existedBefore);
    return { ok: true, root, ...made };
  });

  handleTyped('app:registerVaultVisit', (_event, absPath, name) => {
    if (typeof absPath !== 'string' || absPath.trim() === '') {
      return { vaults: readSecondaryVaults() };
    }
    const path = resolve(absPath.trim());
    if (isForbiddenUniversePath(path, ORVANE_UNIVERSES_DIR)) {
      return { vaults: readSecondaryVaults(), error: UNIVERSES_ROOT_ERROR };
    }
    if (!isAllowedVaultRoot(path)) {
      return { vaults: readSecondaryVaults(), error: SENSITIVE_VAULT_ROOT_ERROR };
    }
    const given = typeof name === 'string' ? name.trim() : '';
    return { vaults: noteVaultVisit(path, given || basename(path) || path) };
  });

  handleTyped('app:relaunch', () => ({ relaunched: relaunchApp() }));
}

/** What cannot be read counts as full: nobody may reuse such a folder blindly. */
async function inspectPath(path: unknown): Promise<{ exists: boolean; empty: boolean }> {
  if (typeof path !== 'string' || !isAbsolute(path.trim())) return { exists: false, empty: true };
  try {
    if (!(await stat(path.trim())).isDirectory()) return { exists: true, empty: false };
    const names = await readdir(path.trim());
    return { exists: true, empty: names.every((name) => name === '.DS_Store') };
  } catch (error) {
    return isMissingPath(error) ? { exists: false, empty: true } : { exists: true, empty: false };
  }
}
