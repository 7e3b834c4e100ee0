// What the catalogue asks of the vault's threads.

import { createGlance } from './glance.ts';
import {
  columnsOf,
  type FoundColumns,
  type FoundFiles,
  isSameFind,
  listFolders,
  listNotesIn,
  listVault,
} from './listing.ts';
import { readFacts } from './read-facts.ts';

export { listFolders, listNotesIn, readFacts };

const lastFound = new Map<string, FoundFiles>();
const glances = new WeakMap<FoundFiles, () => boolean>();

/** Null when `mayBeSame` and nothing changed since the last look at this vault. */
export function list(root: string, mayBeSame: boolean): FoundColumns | null {
  const last = lastFound.get(root);
  const found = listVault(root, last);
  const isSame = last !== undefined && isSameFind(found, last);
  if (!isSame) lastFound.set(root, found);
  return isSame && mayBeSame ? null : columnsOf(found);
}

/** A short look: false when something may have changed. */
export function isStill(root: string): boolean {
  const found = lastFound.get(root);
  if (!found) return false;
  const glance = glances.get(found) ?? createGlance(root, found);
  glances.set(found, glance);
  return glance();
}
