// Files in which Orvane keeps what it knows, and that could not be read: the user hears of them.

import { pushToAll } from './ipc/main-window.ts';

const found = new Set<string>();

/** Those of this run. */
export function damagedFiles(): string[] {
  return [...found];
}

/** `path` as the user would look for it. The file itself is the caller's to keep. */
export function reportDamaged(path: string): void {
  if (found.has(path)) return;
  found.add(path);
  pushToAll('app:damagedFound', damagedFiles());
}
