// What pages keep between two starts, by name. A store that fails costs values, never a page.

import {
  STORAGE_KEYS,
  type StorageKeyName,
  UNIVERSE_SCOPED_KEYS,
} from '../../common/storage/keys.ts';
import { SCOPED_FLAG } from './migrations.ts';
import { mirrorCriticalKey } from './mirror.ts';
import { getActiveUniverseId, storageKeyFor } from './universe.ts';

/** The fallback answers for a missing value, unreadable text and a store that fails. */
export function readStoredJson<Value>(name: StorageKeyName, fallback: Value): Value {
  const text = readStoredString(name);
  if (text === null) return fallback;
  try {
    return JSON.parse(text) as Value;
  } catch {
    return fallback;
  }
}

/** False when the store refused: whoever must not lose the value can then say so. */
export function writeStoredJson(name: StorageKeyName, value: unknown): boolean {
  return store(name, 'écriture', () => JSON.stringify(value));
}

export function readStoredString(name: StorageKeyName): string | null;
export function readStoredString(name: StorageKeyName, fallback: string): string;
export function readStoredString(name: StorageKeyName, fallback: string | null = null) {
  return readKey(storageKeyFor(name)) ?? fallback;
}

export function writeStoredString(name: StorageKeyName, text: string): void {
  store(name, 'écriture raw', () => text);
}

/** Of a removed value no copy tells: what must not come back after a kill is emptied instead. */
export function removeStoredKey(name: StorageKeyName): void {
  store(name, 'suppression', () => null);
}

/** The raw values of `name` in every universe, the active one included. */
export function readKeyAcrossUniverses(name: StorageKeyName): string[] {
  const values: string[] = [];
  try {
    for (let at = 0; at < localStorage.length; at++) {
      const key = localStorage.key(at);
      if (!key?.endsWith(`:${STORAGE_KEYS[name]}`)) continue;
      const value = localStorage.getItem(key);
      if (value !== null) values.push(value);
    }
  } catch {
    // what was read so far is the answer
  }
  return values;
}

/** Where one member of a key family lies. Throws while the universe is unknown. */
export function scopedDynamicKey(name: StorageKeyName, suffix: string): string {
  if (refuseUnscopedWrite(name, 'accès dynamique')) {
    throw new Error(`universe not resolved for ${STORAGE_KEYS[name]}`);
  }
  return storageKeyFor(name) + suffix;
}

/**
 * True when a value of a universe would land outside every universe: nobody would find it again.
 * Before the first universe there is nowhere else, and its start moves such values in.
 */
function refuseUnscopedWrite(name: StorageKeyName, operation: string): boolean {
  if (getActiveUniverseId() || !UNIVERSE_SCOPED_KEYS.has(name)) return false;
  if (readKey(SCOPED_FLAG) !== '1') return false;
  console.error(
    `[storage] ${operation} refusé pour ${STORAGE_KEYS[name]} : univers per-vault non résolu`,
  );
  return true;
}

function store(name: StorageKeyName, operation: string, produce: () => string | null): boolean {
  if (refuseUnscopedWrite(name, operation)) return false;
  let text: string | null;
  try {
    text = produce();
    if (text === null) localStorage.removeItem(storageKeyFor(name));
    else localStorage.setItem(storageKeyFor(name), text);
  } catch {
    return false;
  }
  mirrorCriticalKey(name, text);
  return true;
}

function readKey(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}
