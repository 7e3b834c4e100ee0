// Stands in for `base/page/storage/store.ts` on a published site, which keeps the visitor's language and
// theme. All else, such as where one stopped reading, is forgotten with the visit.

import { STORAGE_KEYS, type StorageKeyName } from '#base/common/storage/keys.ts';

const KEPT: readonly StorageKeyName[] = ['LANGUAGE', 'THEME'];
const visit = new Map<StorageKeyName, string>();

export function readStoredJson<Value>(name: StorageKeyName, fallback: Value): Value {
  const text = readStoredString(name);
  return text === null ? fallback : (JSON.parse(text) as Value);
}

export function writeStoredJson(name: StorageKeyName, value: unknown): void {
  writeStoredString(name, JSON.stringify(value));
}

export function readStoredString(name: StorageKeyName): string | null;
export function readStoredString(name: StorageKeyName, fallback: string): string;
export function readStoredString(name: StorageKeyName, fallback: string | null = null) {
  return visit.get(name) ?? readKept(name) ?? fallback;
}

export function writeStoredString(name: StorageKeyName, text: string): void {
  visit.set(name, text);
  if (!KEPT.includes(name)) return;
  try {
    localStorage.setItem(STORAGE_KEYS[name], text);
  } catch {
    // for this visit, then
  }
}

export function removeStoredKey(name: StorageKeyName): void {
  visit.delete(name);
}

export function readKeyAcrossUniverses(): string[] {
  return [];
}

/** What a whole family of keys would hold belongs to the application. */
export function scopedDynamicKey(name: StorageKeyName): string {
  throw new Error(`Not kept on a site: ${name}`);
}

function readKept(name: StorageKeyName): string | null {
  if (!KEPT.includes(name)) return null;
  try {
    return localStorage.getItem(STORAGE_KEYS[name]);
  } catch {
    return null;
  }
}
