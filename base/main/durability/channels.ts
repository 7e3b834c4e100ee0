// What pages must not lose: a copy outside the browser, and a journal that tells when it was lost.

import { join } from 'node:path';
import { APP_VERSION } from '../application.ts';
import { diagLog } from '../diag-log.ts';
import { handleTyped } from '../ipc/handle-typed.ts';
import { criticalStorageFileName, type StorageChannel } from '../lifecycle/dev-session.ts';
import type { Session } from '../lifecycle/session.ts';
import { userDataPath } from '../user-data.ts';
import {
  readStorageCanary,
  STORAGE_CANARY_FILE,
  type StoreVerdict,
  storeVerdict,
  writeStorageCanary,
} from './canary.ts';
import { readCriticalStorageBackup, saveCriticalStorageBackup } from './critical-storage.ts';
import {
  appendPersistenceJournal,
  formatPersistenceJournalLine,
  PERSISTENCE_JOURNAL_FILE,
  type PersistenceJournalEntry,
  parsePersistenceJournalEntry,
} from './journal.ts';

export function registerCriticalStorageHandlers(channel: StorageChannel): void {
  const mirror = () => userDataPath(criticalStorageFileName(channel));
  handleTyped('app:criticalStorageLoad', (_event, universeId) =>
    readCriticalStorageBackup(mirror(), universeId),
  );
  handleTyped('app:criticalStorageSave', (_event, mutation) => {
    const saved = saveCriticalStorageBackup(mirror(), mutation);
    if (!saved.ok) diagLog('storage', 'sauvegarde critique refusée ou indisponible');
    return saved;
  });
}

export function registerPersistenceJournalHandler({ channel, folder }: Session): void {
  const canaryPath = join(folder, STORAGE_CANARY_FILE); // beside the storage that it attests
  handleTyped('app:persistenceJournal', (_event, report) => {
    const entry = parsePersistenceJournalEntry(report);
    if (!entry) return { ok: false };
    const store = entry.canary && storeVerdict(readStorageCanary(canaryPath), entry.canary.seen);
    if (entry.canary && !writeStorageCanary(canaryPath, entry.canary.next).ok) {
      diagLog('storage', 'canari du store non écrit — verdict du prochain boot : first');
    }
    const loss = store && describeLoss(store, entry);
    if (loss)
      diagLog('storage', `store=${store} canal=${channel} univers=${entry.universeId} — ${loss}`);
    const line = formatPersistenceJournalLine(entry, {
      at: new Date().toISOString(),
      version: APP_VERSION,
      platform: `${process.platform}/${process.arch}`,
      channel,
      ...(store && { store }),
    });
    const { ok } = appendPersistenceJournal(userDataPath(PERSISTENCE_JOURNAL_FILE), line);
    return { ok, ...(store && { store }) };
  });
}

function describeLoss(
  store: StoreVerdict,
  { local, restored }: PersistenceJournalEntry,
): string | undefined {
  if (store === 'missing') {
    const keys = restored.join(',') || 'aucune';
    return `le stockage local a perdu son canari (recréé, ou tenu en mémoire parce qu’un autre processus tient le profil) ; restaurées : ${keys}`;
  }
  if (store === 'stale') {
    return 'le canari est plus ancien que celui du boot précédent : cette session-là n’a pas atteint le disque (store en mémoire, ou arrêt brutal dans les secondes qui ont suivi son boot)';
  }
  if (store === 'first' && local.length === 0 && restored.length > 0) {
    return `aucune clé locale, ${restored.length} rendue(s) par le miroir : store recréé ou en mémoire ?`;
  }
  return undefined;
}
