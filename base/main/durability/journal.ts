// One line for each start of the main page: which of the values that it must not lose were there,
// and which had to be brought back. Names and sizes only.

import { appendFileSync, renameSync, statSync } from 'node:fs';
import { isRecord, recordOf } from '../../common/records.ts';
import {
  type CriticalStorageKey,
  isCriticalStorageKeyName,
} from '../../common/storage/critical-keys.ts';
import { isStorageToken, type StoreVerdict } from './canary.ts';
import { isUniverseId } from './critical-storage.ts';

export const PERSISTENCE_JOURNAL_FILE = 'persistence.log';

const ROTATE_BYTES = 256 * 1024;
const MAX_KEYS = 64;

const PROVENANCES = ['local', 'restored', 'absent'] as const;

type Provenance = (typeof PROVENANCES)[number];

export interface PersistenceJournalEntry {
  universeId: string;
  /** `unavailable`: the copy in the main process could not be loaded or filled. */
  backup: 'ok' | 'unavailable';
  local: CriticalStorageKey[];
  restored: CriticalStorageKey[];
  absent: CriticalStorageKey[];
  canary?: { seen: string | null; next: string };
  keys?: Record<string, KeyDetail>;
}

/** Sizes in bytes; null where there was no value. */
interface KeyDetail {
  local: number | null;
  mirror: number | null;
  decision: Provenance;
  same: boolean | null;
}

export interface JournalStamp {
  /** ISO 8601, UTC. */
  at: string;
  version: string;
  platform: string;
  channel?: string;
  store?: StoreVerdict;
}

/** What the page reported, without anything else it sent; null when any of it is invalid. */
export function parsePersistenceJournalEntry(report: unknown): PersistenceJournalEntry | null {
  const { universeId, backup, local, restored, absent, canary, keys } = recordOf(report);
  if (!isUniverseId(universeId) || (backup !== 'ok' && backup !== 'unavailable')) return null;
  if (!isKeyList(local) || !isKeyList(restored) || !isKeyList(absent)) return null;
  const entry: PersistenceJournalEntry = { universeId, backup, local, restored, absent };
  if (canary !== undefined) {
    const { seen, next } = recordOf(canary);
    if (!isStorageToken(next) || (seen !== null && !isStorageToken(seen))) return null;
    entry.canary = { seen, next };
  }
  if (keys !== undefined) {
    const details = isRecord(keys) ? Object.entries(keys) : [];
    if (!isRecord(keys) || details.length > MAX_KEYS) return null;
    if (!details.every(([key, detail]) => isCriticalStorageKeyName(key) && isDetail(detail))) {
      return null;
    }
    entry.keys = Object.fromEntries(details.map(([key, detail]) => [key, bareDetail(detail)]));
  }
  return entry;
}

export function formatPersistenceJournalLine(
  { universeId, backup, local, restored, absent, keys }: PersistenceJournalEntry,
  { at, version, platform, channel, store }: JournalStamp,
): string {
  const line = {
    at,
    version,
    platform,
    channel: channel || undefined,
    universe: universeId,
    store: store || undefined,
    backup,
    local,
    restored,
    absent,
    keys,
  };
  return `${JSON.stringify(line)}\n`;
}

/** Keeps two generations: the journal and `.old`. Never throws. */
export function appendPersistenceJournal(path: string, line: string): { ok: boolean } {
  try {
    if (statSync(path).size >= ROTATE_BYTES) renameSync(path, `${path}.old`);
  } catch {
    // no journal yet, or one that cannot be moved: the line is written all the same
  }
  try {
    appendFileSync(path, line, { mode: 0o600 });
    return { ok: true };
  } catch {
    return { ok: false };
  }
}

function isKeyList(value: unknown): value is CriticalStorageKey[] {
  return Array.isArray(value) && value.length <= MAX_KEYS && value.every(isCriticalStorageKeyName);
}

function isDetail(value: unknown): value is KeyDetail {
  const { local, mirror, decision, same } = recordOf(value);
  return (
    isSize(local) &&
    isSize(mirror) &&
    (PROVENANCES as readonly unknown[]).includes(decision) &&
    (same === null || typeof same === 'boolean')
  );
}

function isSize(value: unknown): value is number | null {
  return value === null || (Number.isInteger(value) && (value as number) >= 0);
}

function bareDetail(detail: unknown): KeyDetail {
  const { local, mirror, decision, same } = detail as KeyDetail;
  return { local, mirror, decision, same };
}
