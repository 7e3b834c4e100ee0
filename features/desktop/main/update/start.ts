// The updates of an installed Orvane, from its first window on.

import { readdir, readFile, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { APP_FOLDER, APP_VERSION, INSTALL_FOLDER } from '#base/main/application.ts';
import { restart, setLastStep } from '#base/main/lifecycle/end.ts';
import { takeInstanceLock } from '#base/main/lifecycle/instance-lock.ts';
import type { Shell } from '#shell/types.ts';
import { hasNetwork } from '../network.ts';
import { findPackagedFeed } from './addresses.ts';
import { faultInWords } from './fault.ts';
import { setupAutoUpdater, tellWindow } from './install.ts';
import { createLinuxClient } from './linux-client.ts';
import { logUpdate, setAutoUpdaterStatus } from './status.ts';
import { passTrial } from './trial.ts';
import { isNewerVersion } from './versions.ts';
import { versionsFolder } from './versions-folder.ts';

/** Does nothing in a run from the source. */
export async function startUpdates(shell: Shell): Promise<void> {
  if (!INSTALL_FOLDER || process.platform !== 'linux') return;
  try {
    await start(shell, INSTALL_FOLDER);
  } catch (error) {
    const { message } = error as Error;
    setAutoUpdaterStatus({ phase: 'error', error: message });
    logUpdate('error', `mises à jour arrêtées : ${message}`);
  }
}

async function start(shell: Shell, folder: string): Promise<void> {
  await clearCodeCache().catch(() => {}); // it costs room, nothing else
  const versions = versionsFolder(folder, APP_VERSION);
  if (!(await versions.isWritable())) {
    setAutoUpdaterStatus({ phase: 'error', error: 'readOnly' });
    logUpdate('warn', `aucune mise à jour : ${faultInWords('readOnly')} — ${folder}`);
    return;
  }
  passTrial(APP_FOLDER);
  const path = join(APP_FOLDER, 'resources/release-key.pem');
  const releaseKey = await readFile(path, 'utf8').catch(() => undefined);
  const feed = await findPackagedFeed();
  if (!releaseKey || !feed) {
    logUpdate('info', 'aucune mise à jour : ce paquet a été fait sans clé de signature');
    return;
  }
  // Runs on other data may have been started from the same folder.
  const lock = await takeInstanceLock(folder, 'updates', () => {});
  if (typeof lock === 'string') {
    logUpdate('info', 'mises à jour laissées à un autre Orvane, ouvert depuis le même dossier');
    return;
  }
  const failed = await versions.takeOver();
  if (failed) {
    logUpdate(
      'error',
      `version ${failed} jamais affichée après deux lancements — retour à la précédente`,
    );
    tellWindow('update:blocked', { reason: 'never-started' });
  }
  const client = createLinuxClient({ versions, own: APP_VERSION, feed, releaseKey, restart });
  setLastStep(() => client.end());
  await versions.clearFormer().catch(({ message }: Error) => {
    logUpdate('warn', `version précédente non supprimée : ${message}`); // it costs room, nothing else
  });
  const isHere = /^(localhost|127\.[\d.]+|\[::1\])$/.test(feed.hostname);
  await setupAutoUpdater({ shell, client, releaseKey, isOnline: () => isHere || hasNetwork() });
}

/** `orvane` gives each version a folder for its compiled code. */
async function clearCodeCache(): Promise<void> {
  const own = process.env.NODE_COMPILE_CACHE;
  if (!own || basename(own) !== APP_VERSION) return;
  for (const name of await readdir(dirname(own))) {
    if (!isNewerVersion(name, APP_VERSION)) continue;
    await rm(join(dirname(own), name), { recursive: true, force: true });
  }
}
