// Finds a Chromium, Chrome or Edge on this machine. Plain JavaScript: the set-up script runs it on
// any Node, before there are packages.

import { accessSync, closeSync, constants, openSync, readSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
NAMES.push('chrome', 'microsoft-edge', 'microsoft-edge-stable', 'msedge');

// The real programs come before the wrapper scripts of the PATH, which add switches of their own.
const USUAL_PLACES = {
  linux: [
    '/usr/lib/chromium/chromium',
    '/usr/lib/chromium-browser/chromium-browser',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
    '/snap/bin/chromium',
  ],
  darwin: ['Google Chrome', 'Chromium', 'Microsoft Edge'].flatMap((name) => [
    `/Applications/${name}.app/Contents/MacOS/${name}`,
    join(process.env.HOME ?? '', `Applications/${name}.app/Contents/MacOS/${name}`),
  ]),
  win32: ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA'].flatMap((folder) => {
    const base = process.env[folder];
    if (!base) return [];
    return [
      join(base, 'Google/Chrome/Application/chrome.exe'),
      join(base, 'Chromium/Application/chrome.exe'),
      join(base, 'Microsoft/Edge/Application/msedge.exe'),
    ];
  }),
};

const SNAP = /\/snap\/bin\/([\w-]+)/;

/** The browser's program, or undefined when this machine has none. A snap is the last choice. */
export function findBrowser() {
  const chosen = process.env.ORVANE_BROWSER;
  if (chosen) return isProgram(chosen) ? chosen : undefined;
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .filter(Boolean)
    .flatMap((folder) =>
      NAMES.map((name) => join(folder, process.platform === 'win32' ? `${name}.exe` : name)),
    );
  const places = [...(USUAL_PLACES[process.platform] ?? []), ...onPath];
  return (
    places.find((path) => isProgram(path) && !snapOf(path)) ??
    places.find((path) => isProgram(path) && SNAP.test(path))
  );
}

/** The snap that a program is, or that it starts, as Ubuntu's script `chromium-browser` does. */
export function snapOf(program) {
  return (SNAP.exec(program) ?? SNAP.exec(readScript(program)))?.[1];
}

/** The beginning of a script; of anything else, nothing. */
export function readScript(program) {
  let file;
  try {
    file = openSync(program, 'r');
    const start = Buffer.alloc(10_000);
    const text = start.toString('utf8', 0, readSync(file, start));
    return text.startsWith('#!') ? text : '';
  } catch {
    return ''; // a folder, or a program that may only be run
  } finally {
    if (file !== undefined) closeSync(file);
  }
}

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
