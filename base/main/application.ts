// What the application knows of itself: where it lies, its version, how it was started.

import { join, relative } from 'node:path';
import facts from '../../package.json' with { type: 'json' };

/** The folder of package.json, with `main`, `dist` and the rest below it. */
export const APP_FOLDER = join(import.meta.dirname, '../..');

export const APP_VERSION = facts.version;

/**
 * A packaged application obeys none of the switches made for development and tests. Whoever packs
 * it for people's machines writes `"packaged": true` into its package.json.
 */
export const isPackaged = 'packaged' in facts && facts.packaged === true;

/** Where the person unpacked Orvane: the versions lie side by side in it. Undefined in a checkout. */
export const INSTALL_FOLDER = isPackaged ? join(APP_FOLDER, '../..') : undefined;

/**
 * The same file of the application under a name that holds after an update: for whatever is written
 * down outside of it.
 */
export function lastingPath(path: string): string {
  return INSTALL_FOLDER ? join(INSTALL_FOLDER, 'current', relative(APP_FOLDER, path)) : path;
}
