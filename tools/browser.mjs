// Makes sure that there is a browser to show Orvane; on Debian, root may have it installed.

import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { findBrowser } from '../shell/browser/find-browser.mjs';

/** The browser's program; installs it where that takes no question, else ends with what to do. */
export function ensureBrowser() {
  const found = findBrowser() ?? (installOnDebian() ? findBrowser() : undefined);
  if (found) return found;
  console.error(
    process.env.ORVANE_BROWSER
      ? `ORVANE_BROWSER names no program: ${process.env.ORVANE_BROWSER}`
      : 'Orvane needs Chromium, Chrome or Edge. Install one, or name its program in ORVANE_BROWSER.',
  );
  process.exit(1);
}

function installOnDebian() {
  const asRoot = process.platform === 'linux' && process.getuid?.() === 0;
  if (!asRoot || process.env.ORVANE_BROWSER || !existsSync('/usr/bin/apt-get')) return false;
  console.log('Installing Chromium…');
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  for (const step of [['update'], ['install', '--yes', 'chromium']]) {
    const done = spawnSync('apt-get', ['-qq', ...step], { env, encoding: 'utf8' });
    if (done.status === 0) continue;
    console.error(done.stderr);
    return false;
  }
  return true;
}
