// Tells whether the store that a page finds is the one that the last start left behind.

import { tellPage } from '../page-events.ts';
import { readStoredString, writeStoredString } from './store.ts';

export interface CanaryTokens {
  /** Found in the store at this start. */
  seen: string | null;
  /** Left there for the next one. */
  next: string;
}

export function rotateStorageCanary(): CanaryTokens {
  const found = readStoredString('STORAGE_CANARY', '');
  const next = crypto.randomUUID?.() ?? simpleToken();
  writeStoredString('STORAGE_CANARY', next);
  return { seen: /^[A-Za-z\d-]{8,64}$/.test(found) ? found : null, next };
}

/** Says so when the main process found a store that was lost (`missing`) or is old (`stale`). */
export function reportStorageStoreState(store: unknown): void {
  if (store !== 'missing' && store !== 'stale') return;
  console.error(
    `[storage] store=${store} — le localStorage n'est pas celui de la session précédente (recréé, ou tenu par un autre processus Orvane). Réglages critiques rendus par le miroir.`,
  );
  tellPage('orvane:storage-integrity', { store });
}

// Pages without a secure context have no random UUIDs.
function simpleToken(): string {
  return `c-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;
}
