// What stands at a path: enough to tell a lost folder from one that cannot be read for a moment.

import { statSync } from 'node:fs';

export type PathFact = 'dir' | 'file' | 'absent' | 'unreadable';

/** Follows links. Anything that exists and is no folder counts as a file. */
export function pathFactSync(path: string): PathFact {
  try {
    return statSync(path).isDirectory() ? 'dir' : 'file';
  } catch (error) {
    return pathFactOf(error);
  }
}

/** The fact that a failed look at a path reveals. */
export function pathFactOf(error: unknown): 'absent' | 'unreadable' {
  const { code } = (error ?? {}) as { code?: unknown };
  return code === 'ENOENT' || code === 'ENOTDIR' ? 'absent' : 'unreadable';
}
