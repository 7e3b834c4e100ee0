// The diagnostic log: dated lines that a person can send with a report. Counts and codes, no notes.

import { appendFileSync, renameSync, statSync } from 'node:fs';
import { userDataPath } from './user-data.ts';

export const ROTATE_BYTES = 512 * 1024;

/** Undefined when the user data folder is not known. */
export function diagLogPath(): string | undefined {
  try {
    return userDataPath('diagnostic.log');
  } catch {
    return undefined;
  }
}

/** Appends one line; a log that cannot be written never disturbs its caller. */
export function diagLog(tag: string, message: string): void {
  const path = diagLogPath();
  if (path === undefined) return;
  try {
    if (statSync(path).size > ROTATE_BYTES) renameSync(path, `${path}.old`);
  } catch {
    // no log yet, or one that cannot be moved: the line is written all the same
  }
  try {
    appendFileSync(path, `${new Date().toISOString()} [${tag}] ${message}\n`);
  } catch {
    // a full disk loses the line
  }
}
