// What the application knows of itself: where it lies, its version, how it was started.

import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The folder of package.json, with `main`, `dist` and the rest below it. */
export const APP_FOLDER = join(import.meta.dirname, '../..');

const facts = JSON.parse(readFileSync(join(APP_FOLDER, 'package.json'), 'utf8')) as {
  version: string;
  /** Written by whoever packs the application for people's machines. */
  packaged?: boolean;
};

export const APP_VERSION = facts.version;

/** A packaged application obeys none of the switches made for development and tests. */
export const isPackaged = facts.packaged === true;
