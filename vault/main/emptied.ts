// A disk that is taken away may leave the folder behind in which it stood. Whatever is written there
// is hidden from its user as soon as the disk is back.

import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { APP_INFRA_SEGMENT } from './registry/path-policy.ts';

/** Vaults in which this run has seen the folder that comes with the first change. */
const inhabited = new Set<string>();

/** True for a vault that was there and now holds nothing at all, not even what is ours. */
export function isEmptied(root: string): boolean {
  if (!existsSync(join(root, APP_INFRA_SEGMENT))) return inhabited.has(root) && isEmptyFolder(root);
  inhabited.add(root);
  return false;
}

/** For a vault that is made anew where another one was deleted. */
export function expectEmpty(root: string): void {
  inhabited.delete(root);
}

export function isEmptyFolder(path: string): boolean {
  try {
    return readdirSync(path).length === 0;
  } catch {
    return false; // nobody can tell
  }
}
