// What the catalogue asks of the vault's threads.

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

/** Null when `mayBeSame` and nothing changed since the last look at this vault. */
export function list(root: string, mayBeSame: boolean): FoundColumns | null {
  const last = lastFound.get(root);
  const found = listVault(root, last);
  lastFound.set(root, found);
  return mayBeSame && last && isSameFind(found, last) ? null : columnsOf(found);
}
