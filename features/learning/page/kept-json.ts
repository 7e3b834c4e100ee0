// Writes what nobody may lose into the page's store, which all universes share and which can be full.

import { STORAGE_KEYS, type StorageKeyName } from '#base/common/storage/keys.ts';
import { writeStoredJson } from '#base/page/storage/index.ts';

/** Both are worked out anew when they are missing. */
const CACHES = [STORAGE_KEYS.CORPUS_GRAPH_CACHE, STORAGE_KEYS.DASHBOARD_WEATHER];

/** False when there is no room even without the caches. */
export function keepStoredJson(name: StorageKeyName, value: unknown): boolean {
  return writeStoredJson(name, value) || (dropCaches() && writeStoredJson(name, value));
}

function dropCaches(): boolean {
  try {
    const keys = Object.keys(localStorage).filter((key) =>
      CACHES.some((cache) => key === cache || key.endsWith(`:${cache}`)),
    );
    for (const key of keys) localStorage.removeItem(key);
    return keys.length > 0;
  } catch {
    return false;
  }
}
