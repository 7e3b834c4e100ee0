// Reads a note where waiting for the disk does no harm: in the worker.

import { readTextSync } from '#shell/held-files.ts';

/** Null when it is gone or closed to us. The caller knows that it is a regular file. */
export function readText(file: string): string | null {
  try {
    return readTextSync(file);
  } catch {
    return null;
  }
}
