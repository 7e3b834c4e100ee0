// Plays an installed Orvane without its windows, for a test that kills it: it updates itself and quits,
// and the new version clears up. Called with the folder, the feed, and the files of the key and of the log.

import { readFileSync, readlinkSync } from 'node:fs';
import { basename, join } from 'node:path';
import { setUserDataFolder } from '#base/main/user-data.ts';
import type { Shell } from '#shell/types.ts';
import { setupAutoUpdater } from './install.ts';
import { createLinuxClient } from './linux-client.ts';
import { passTrial } from './trial.ts';
import { versionsFolder } from './versions-folder.ts';

const [folder, feed, key, userData] = process.argv.slice(2) as [string, string, string, string];
const releaseKey = readFileSync(key, 'utf8');
setUserDataFolder(userData);
process.stdout.write('begins\n');

const client = await beginRun();
await setupAutoUpdater({ shell: {} as Shell, client, releaseKey, isOnline: () => true });
client.end();
await (await beginRun()).checkForUpdates(); // finds nothing newer

/** What a run does once its first window stands. */
async function beginRun() {
  const own = basename(readlinkSync(join(folder, 'current')));
  const versions = versionsFolder(folder, own);
  passTrial(join(folder, 'versions', own));
  await versions.takeOver();
  await versions.clearFormer();
  const restart = async () => {};
  return createLinuxClient({ versions, own, feed: new URL(feed), releaseKey, restart });
}
