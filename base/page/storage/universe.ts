// Which universe the page's stored values belong to now.

import {
  STORAGE_KEYS,
  type StorageKeyName,
  UNIVERSE_SCOPED_KEYS,
} from '../../common/storage/keys.ts';

let activeId = '';

/** Empty until a universe is known; values of a universe cannot be kept before. */
export function getActiveUniverseId(): string {
  return activeId;
}

/** `inUniverse` writes for another one. */
export function setActiveUniverseId(id: string | null | undefined): void {
  activeId = id || '';
}

/** Where the value of `name` lies in the store. */
export function storageKeyFor(name: StorageKeyName): string {
  const key = STORAGE_KEYS[name];
  return activeId && UNIVERSE_SCOPED_KEYS.has(name) ? `${activeId}:${key}` : key;
}
