// Why a downloaded version may never be installed on macOS, and what wakes the installer up.

import { execFile } from 'node:child_process';
import { homedir } from 'node:os';
import { setTimeout as delay } from 'node:timers/promises';
import { promisify } from 'node:util';
import type { UpdateBlock } from '#contract/channels/desktop.ts';
import { parseShipItJob, type ShipItJobState } from './installer-job.ts';
import { logUpdate } from './status.ts';

export type InstallMoment = 'squirrel-update-downloaded' | 'pré-clic' | 'post-quitAndInstall';

export interface InstallingSystem {
  platform: NodeJS.Platform;
  execPath: string;
  /** Runs the system's service manager; rejects when it fails. */
  launchctl(...args: string[]): Promise<string>;
}

export const THIS_SYSTEM: InstallingSystem = {
  platform: process.platform,
  execPath: process.execPath,
  launchctl: async (...args) => (await promisify(execFile)('/bin/launchctl', args)).stdout,
};

const WAKE_MS = 300;

/** Asked anew each time: the user may have moved the application meanwhile. */
export function installBlockReason({ platform, execPath }: InstallingSystem): UpdateBlock | null {
  if (platform !== 'darwin') return null;
  const folders = ['/Applications/', `${homedir()}/Applications/`];
  return folders.some((folder) => execPath.startsWith(folder)) ? null : 'not-in-applications';
}

/** False when the installer was submitted, but the login session does not let it start. */
export async function ensureInstallerStarts(
  system: InstallingSystem,
  moment: InstallMoment,
): Promise<boolean> {
  const target = `gui/${process.getuid?.()}/app.orvane.ShipIt`;
  if (system.platform !== 'darwin') return true;
  const { state, runs } = await readJob(system, target);
  if (state === 'exited' && moment !== 'post-quitAndInstall') {
    // Never removed: the system's updater replaces it when it submits its own.
    const why = 'ignoré, Squirrel le remplace à sa soumission';
    logUpdate('info', `job ShipIt déjà exécuté (runs=${runs}, terminé) — ${why} (${moment})`);
  }
  if (state !== 'pended') return true;
  const guess = `runs=${runs ?? '?'}, domaine launchd en on-demand-only ?`;
  logUpdate('warn', `job ShipIt soumis mais jamais lancé (${guess}) — kickstart (${moment})`);
  await system.launchctl('kickstart', target).catch((error: Error) => {
    logUpdate('error', `launchctl kickstart a jeté : ${error.message}`);
  });
  await delay(WAKE_MS);
  if ((await readJob(system, target)).state !== 'pended') return true;
  logUpdate('error', `ShipIt toujours pended après kickstart (${moment})`);
  return false;
}

async function readJob({ launchctl }: InstallingSystem, target: string): Promise<ShipItJobState> {
  try {
    return parseShipItJob(await launchctl('print', target));
  } catch {
    return { state: 'absent', runs: null };
  }
}
