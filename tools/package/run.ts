// `npm run package`: the archive for this system, and a release of it where there is a key.

import { mkdirSync, readFileSync, statSync } from 'node:fs';
import { join, relative } from 'node:path';
import { makePackage } from './package.ts';
import { openReleaseKey } from './release.ts';

const NOWHERE = 'https://releases.orvane.invalid/';

const { ORVANE_RELEASE_KEY, ORVANE_RELEASE_URL = NOWHERE } = process.env;
const root = join(import.meta.dirname, '../..');
const folder = join(root, 'release');

if (process.platform !== 'linux' || process.arch !== 'x64') {
  console.error('Packages can be built on Linux x64 only, and for it.');
  process.exit(1);
}
const key = ORVANE_RELEASE_KEY
  ? openReleaseKey(readFileSync(ORVANE_RELEASE_KEY, 'utf8'))
  : undefined;
mkdirSync(folder, { recursive: true });
const archive = makePackage({ folder, key, feed: new URL(ORVANE_RELEASE_URL).href });
const megabytes = Math.round(statSync(archive).size / 1e6);
console.log(`${relative(root, archive)}: ${megabytes} MB`);
console.log(
  key
    ? 'Signed. Publish it with latest-linux.yml and latest-linux.yml.sig.'
    : 'Not signed, so it installs no updates: ORVANE_RELEASE_KEY names the file of the key.',
);
