// What the application knows of itself: where it lies, its version, how it was started.

import { join } from 'node:path';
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
