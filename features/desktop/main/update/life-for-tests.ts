// Plays an installed Orvane without its windows, for a test that kills it: it updates itself and quits,
// and the new version clears up. Called with the folder, the feed and the file of the key.

import { readFileSync, readlinkSync } from 'node:fs';
import { basename, join } from 'node:path';
import { checkDownload } from './genuine.ts';
import { createLinuxClient } from './linux-client.ts';
import { passTrial } from './trial.ts';
import { versionsFolder } from './versions-folder.ts';

const [folder, feed, key] = process.argv.slice(2) as [string, string, string];
const releaseKey = readFileSync(key, 'utf8');
process.stdout.write('begins\n');

const client = await beginRun();
client.on('downloaded', async (update) => {
  await checkDownload(update, releaseKey);
  await client.prepare(update);
  client.installOnQuit = true;
});
await client.checkForUpdates();
client.end();
await (await beginRun()).checkForUpdates(); // finds nothing newer

/** What a run does once its first window stands. */
async function beginRun() {
  const own = basename(readlinkSync(join(folder, 'current')));
  const versions = versionsFolder(folder, own);
  passTrial(join(folder, 'versions', own));
  await versions.takeOver();
  await versions.clearFormer();
  return createLinuxClient({
    versions,
    own,
    feed: new URL(feed),
    releaseKey,
    restart: async () => {},
    ask: fetch, // half of a short life would go into the certificates of the system
  });
}
