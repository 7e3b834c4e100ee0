// The note cards as pages ask for them, and how they follow the vault. No model is called here.

import { readFile, stat } from 'node:fs/promises';
import { diagLog } from '#base/main/diag-log.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { onVaultNotesChanged } from '#vault/main/watcher.ts';
import { currentDeviceProfile, deviceBudget } from './device/budgets.ts';
import { type FicheContext, FicheStore, storeDirFor } from './fiches/store.ts';
import { verifyFiche } from './fiches/verify.ts';
import { sentNotePath } from './sent-path.ts';

const GARBAGE_DELAY_MS = 2 * 60_000;

let store: FicheStore | undefined;
const listeners = new Set<(context: FicheContext) => void>();

/** The cards of this run's vault, once they are registered. */
export function ficheStore(): FicheStore | undefined {
  return store;
}

/** Tells of each card that a note gets, until the returned function is called. */
export function onFichePut(listener: (context: FicheContext) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function registerFicheHandlers(vaultRoot: string): void {
  const fiches = new FicheStore(storeDirFor(vaultRoot));
  store = fiches;
  followVault(vaultRoot, fiches);
  setTimeout(() => void fiches.collectGarbage().catch(() => {}), GARBAGE_DELAY_MS).unref();

  handleTyped('fiche:get', async (_event, sent) => {
    const path = fichePath(sent);
    if (path === undefined) return null;
    if (!(await fiches.get(path))) await adopt(vaultRoot, fiches, path);
    return fiches.get(path);
  });
  handleTyped('fiche:put', async (_event, sent, fiche, mtime, viaHosted) => {
    const path = fichePath(sent);
    if (path === undefined || typeof mtime !== 'number' || !Number.isFinite(mtime)) return false;
    try {
      const text = await readFile(safeVaultPath(vaultRoot, path), 'utf8');
      const verified = verifyFiche(fiche, text, Date.now());
      if (verified === null) {
        diagLog('fiches', 'fiche refusée : ne décrit pas la note');
        return false;
      }
      await fiches.put(path, verified, mtime, viaHosted === true);
    } catch {
      return false; // the note is gone, or the disk is full: the page tries again later
    }
    tell(fiches, path);
    return true;
  });
  handleTyped('fiche:list', async () => {
    await fiches.load();
    return fiches.entries();
  });
  handleTyped('fiche:status', async () => {
    await fiches.load();
    const { tier, onBattery } = currentDeviceProfile();
    const { started, hostedToday, size } = fiches;
    const concurrency = deviceBudget().precompute;
    return { concurrency, tier, onBattery, started, hostedToday, size };
  });
  handleTyped('fiche:start', async () => {
    await fiches.start();
    return true;
  });
}

/** Undefined for whatever can have no card. */
function fichePath(sent: unknown): string | undefined {
  const path = sentNotePath(sent);
  const isNote = path !== undefined && isMd(path);
  return isNote && !isKivoBlindPath(path) && !isIndexInfra(path) ? path : undefined;
}

function tell(fiches: FicheStore, path: string): void {
  const context = fiches.contextOf(path);
  if (context) for (const listener of [...listeners]) listener(context);
}

/** Notes that are gone lose their card; a note that was moved or renamed keeps it. */
function followVault(vaultRoot: string, fiches: FicheStore): void {
  onVaultNotesChanged(async (changed, snapshot) => {
    if (snapshot.size === 0) return; // an empty vault, or one that could not be read
    await fiches.prune(snapshot);
    for (const path of changed) {
      if (snapshot.has(path) && fichePath(path)) await adopt(vaultRoot, fiches, path);
    }
  });
}

/** Gives a note without a card the one that its text had at another place. */
async function adopt(vaultRoot: string, fiches: FicheStore, path: string): Promise<void> {
  if (fiches.contextOf(path)) return;
  try {
    const file = safeVaultPath(vaultRoot, path);
    const [{ mtimeMs }, text] = await Promise.all([stat(file), readFile(file, 'utf8')]);
    if (await fiches.adopt(path, text, mtimeMs)) tell(fiches, path);
  } catch {
    // gone again, or not readable
  }
}
