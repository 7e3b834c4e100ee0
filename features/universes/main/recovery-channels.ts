// The way back when a universe is lost: what is missing, what can be opened instead.

import { basename, dirname, isAbsolute, join, resolve } from 'node:path';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { relaunchApp } from '#base/main/lifecycle/end.ts';
import { updateSettings } from '#base/main/settings/settings.ts';
import type { KnownUniverse, RecoveryList } from '#contract/channels/universe.ts';
import { UNIVERSES_ROOT_ERROR } from '#contract/error-codes.ts';
import { moveDrafts } from '#vault/main/drafts.ts';
import { isEmptyFolder } from '#vault/main/emptied.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { APP_INFRA_SEGMENT } from '#vault/main/registry/path-policy.ts';
import type { MissingUniverse } from '#vault/main/universe/decision.ts';
import { discoverOwnUniverses } from '#vault/main/universe/discovery.ts';
import { forgetUniverseMarker, recordUniverse } from '#vault/main/universe/marker-file.ts';
import { universeKey } from '#vault/main/universe/markers.ts';
import {
  forgetKnownUniverse,
  forgetMissingUniverse,
  getMissingUniverse,
  returnUniverses,
} from '#vault/main/universe/missing.ts';
import {
  isForbiddenUniversePath,
  ORVANE_UNIVERSES_DIR,
} from '#vault/main/universe/parent-folder.ts';
import { pathFactSync } from '#vault/main/universe/path-fact.ts';
import { noteVaultVisit, readSecondaryVaults } from '#vault/main/universe/recents.ts';
import { assertVaultRootAllowed, VAULT_ROOT_POLICY } from '#vault/main/universe/root-policy.ts';
import { approveVaultRootChange } from '#vault/main/universe/vault-root.ts';

export function registerUniverseRecoveryHandlers(): void {
  handleTyped('universe:missingInfo', () => {
    const missing = getMissingUniverse();
    if (!missing) return null;
    const { path, reason } = missing;
    const parent = path && dirname(path);
    const parentExists = parent !== '' && pathFactSync(parent) === 'dir';
    return { path, name: basename(path), reason, parent, parentExists, isBack: isBack(missing) };
  });

  handleTyped('universe:recoveryList', listRecoverable);

  handleTyped('universe:choose', async (_event, absPath) => {
    const path = typeof absPath === 'string' ? absPath.trim() : '';
    if (!isAbsolute(path)) return { ok: false, code: 'invalid' };
    if (isForbiddenUniversePath(path, ORVANE_UNIVERSES_DIR)) {
      return { ok: false, code: UNIVERSES_ROOT_ERROR };
    }
    if (pathFactSync(resolve(path)) !== 'dir') return { ok: false, code: 'not-found' };
    let vaultPath: string;
    try {
      // Nothing is written before the user agrees. Who opens their own universe again has chosen it before.
      vaultPath = isOwnAgain(path)
        ? assertVaultRootAllowed(path, VAULT_ROOT_POLICY)
        : await approveVaultRootChange(path);
    } catch (error) {
      return { ok: false, code: (error as Error).message || 'invalid' };
    }
    await updateSettings((settings) => ({ ...settings, data: { ...settings.data, vaultPath } }));
    // Whoever chooses it as it is now begins anew, also in an empty folder.
    forgetUniverseMarker(vaultPath);
    recordUniverse(vaultPath, false);
    const lost = getMissingUniverse()?.path;
    if (lost) {
      await moveDrafts(lost, vaultPath).catch((error) => console.warn('[universe] drafts', error));
    }
    await forgetMissingUniverse(vaultPath);
    noteVaultVisit(vaultPath);
    return { ok: true, relaunched: relaunchApp() };
  });

  handleTyped('universe:forget', async (_event, absPath) => {
    const path = typeof absPath === 'string' ? absPath.trim() : '';
    if (path) await forgetKnownUniverse(resolve(path));
    return { ok: path !== '' };
  });
}

/**
 * True for the universe that was lost, and only once it is back: another disk may bring a folder by the
 * same name, in which Orvane has never written.
 */
function isOwnAgain(path: string): boolean {
  const missing = getMissingUniverse();
  if (missing?.path !== path || !isBack(missing)) return false;
  return pathFactSync(join(path, APP_INFRA_SEGMENT)) === 'dir';
}

/** As when a disk is plugged in again, or the network returns after the computer has slept. */
function isBack({ path, reason }: MissingUniverse): boolean {
  const wasAway = reason === 'absent' || reason === 'unreadable';
  if (!wasAway || pathFactSync(path) !== 'dir' || isEmptyFolder(path)) return false;
  try {
    return getWriteRegistry(path) !== undefined;
  } catch {
    return false; // no change could be recorded there
  }
}

async function listRecoverable(): Promise<RecoveryList> {
  returnUniverses();
  const lost = getMissingUniverse()?.path;
  const listed = new Set(lost ? [universeKey(lost)] : []);
  const isEligible = ({ absPath }: { absPath: string }) =>
    !listed.has(universeKey(absPath)) && !isForbiddenUniversePath(absPath, ORVANE_UNIVERSES_DIR);

  const recents = readSecondaryVaults();
  const inParent = (await discoverOwnUniverses()).filter(isEligible).map((found): KnownUniverse => {
    const key = universeKey(found.absPath);
    const known = recents.find((recent) => universeKey(recent.absPath) === key);
    return { ...found, ...opened(known?.lastOpenedAt), present: true };
  });
  for (const { absPath } of inParent) listed.add(universeKey(absPath));

  const elsewhere: KnownUniverse[] = [];
  for (const recent of recents) {
    if (!isEligible(recent)) continue;
    listed.add(universeKey(recent.absPath));
    const { name, absPath, lastOpenedAt } = recent;
    const present = pathFactSync(resolve(absPath)) === 'dir';
    elsewhere.push({ name: name || basename(absPath), absPath, ...opened(lastOpenedAt), present });
  }
  const byName = (a: KnownUniverse, b: KnownUniverse) => a.name.localeCompare(b.name);
  return {
    universesDir: ORVANE_UNIVERSES_DIR,
    inParent: inParent.sort((a, b) => byLastOpening(a, b) || byName(a, b)),
    recents: elsewhere.sort(byLastOpening),
  };
}

function opened(lastOpenedAt: number | undefined): Pick<KnownUniverse, 'lastOpenedAt'> {
  return lastOpenedAt === undefined ? {} : { lastOpenedAt };
}

function byLastOpening(a: KnownUniverse, b: KnownUniverse): number {
  return (b.lastOpenedAt ?? 0) - (a.lastOpenedAt ?? 0);
}
