// The channels over the vault, family by family, and the cleaning that follows the start.

import { diagLog } from '#base/main/diag-log.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { type SweepResult, sweepOrphanTempFiles } from '../orphan-sweep.ts';
import { getWriteRegistry } from '../registry/index.ts';
import type { IsPathIgnored } from '../universe/ignore-filters.ts';
import { setMissingUniverse } from '../universe/missing.ts';
import { registerVaultFileHandlers } from './files.ts';
import { registerVaultNoteHandlers, registerVaultUndoHandlers } from './notes.ts';
import { registerVaultScanHandlers } from './scans.ts';

export function registerVaultHandlers(vaultRoot: string, isPathIgnored: IsPathIgnored): void {
  refuseUnsafeRoot(vaultRoot);
  registerVaultUndoHandlers(vaultRoot);
  registerVaultNoteHandlers(vaultRoot);
  registerVaultScanHandlers(vaultRoot, isPathIgnored);
  registerVaultFileHandlers(vaultRoot, isPathIgnored);
  scheduleOrphanTempSweep(vaultRoot, isPathIgnored);
}

/** Our own data inside the vault would be written into its own history: another one must be chosen. */
function refuseUnsafeRoot(vaultRoot: string): void {
  try {
    getWriteRegistry(vaultRoot);
  } catch (error) {
    const { message } = error as Error;
    console.warn('[orvane] ⚠ no change can be recorded in this vault:', message);
    setMissingUniverse({ path: vaultRoot, reason: 'unreadable' });
  }
}

const SWEEP_DELAY_MS = 4000;
/** Our own folders that are written to, and how many levels below them. */
const SWEPT_DATA = [
  ['', 0],
  ['catalogues', 0],
  ['search-index', 0],
  ['ocr/tessdata', 0],
  ['fiches', 3],
  ['drafts', 1],
  ['moves', 0],
  ['learning', 0],
] as const;

/** Once, when the start is over: removes what killed writes left in the vault and beside it. */
function scheduleOrphanTempSweep(
  vaultRoot: string,
  isPathIgnored: IsPathIgnored,
  delayMs = SWEEP_DELAY_MS,
): void {
  const sweep = async () => {
    const isIgnoredDir = isPathIgnored;
    await report(vaultRoot, () => getWriteRegistry(vaultRoot).sweepOrphans({ isIgnoredDir }));
    for (const [name, maxDepth] of SWEPT_DATA) {
      const folder = userDataPath(name);
      await report(folder, () => sweepOrphanTempFiles(folder, { maxDepth }));
    }
  };
  setTimeout(sweep, delayMs).unref();
}

async function report(root: string, sweep: () => Promise<SweepResult>): Promise<void> {
  try {
    const { removed, failed, truncated } = await sweep();
    if (removed === 0 && failed === 0 && !truncated) return;
    const cut = truncated ? ', parcours tronqué' : '';
    const counts = `${removed} supprimé(s), ${failed} échec(s)${cut}`;
    diagLog('storage', `balayage .tmp orphelins : ${counts} — ${root}`);
  } catch {
    // the next start sweeps again
  }
}
