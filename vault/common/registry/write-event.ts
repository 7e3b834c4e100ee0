// The journal of changes: what a line holds, and which files hold lines.

import { isUlid } from '#base/common/ulid.ts';
import { isProposalId, isToken, isWriteActor, type WriteContext } from './write-context.ts';

/** Relative to the vault. */
export const JOURNAL_DIR = '.orvane/journal';

/** Lines of a higher version were written by a newer build: they are left alone. */
export const JOURNAL_SCHEMA_VERSION = 2;

const WRITE_ACTIONS = [
  'note_created',
  'note_modified',
  'note_renamed',
  'note_deleted',
  'note_overwritten',
  'folder_created',
  'binary_written',
  'temp_discarded',
  'cache_purged',
  'kivo_action',
  'undo',
  'provenance_promoted',
  'feedback_reset',
  'history_reset',
  'cache_written',
] as const;

export type WriteAction = (typeof WRITE_ACTIONS)[number];
export type WritePhase = 'prepared' | 'committed' | 'failed';

/** How freely an action may run: `Suggest` needs the user's confirmation. */
export type WriteTrust = 'Auto' | 'Stage' | 'Suggest';

/** One step in the life of a change. It names no path and holds no text, only digests. */
export interface WriteJournalEvent {
  v: 2;
  id: string;
  actionId: string;
  ts: number;
  device: string;
  actor: string;
  action: WriteAction;
  target: string;
  hash_before: string | null;
  hash_after: string | null;
  source: string;
  reason: string;
  phase: WritePhase;
  trust: WriteTrust;
  proposalId?: string;
  undoOf?: string;
}

const SUGGESTED: readonly WriteAction[] = [
  'note_deleted',
  'note_overwritten',
  'undo',
  'history_reset',
];
const STAGED: readonly WriteAction[] = [
  'note_created',
  'note_modified',
  'note_renamed',
  'provenance_promoted',
];

/** Every journalled event holds this level: another answer makes older events look forged. */
export function writeTrust(action: WriteAction, { tool }: Pick<WriteContext, 'tool'>): WriteTrust {
  if (SUGGESTED.includes(action) || tool === 'merge' || tool === 'publish') return 'Suggest';
  return STAGED.includes(action) ? 'Stage' : 'Auto';
}

/** Before this time nothing was journalled: an older stamp is a broken clock or a forgery. */
export const EARLIEST_EVENT_TS = 1_500_000_000_000;

const HASH = /^[0-9a-f]{64}$/;
const TARGET = /^target:[0-9a-f]{64}$/;
const DEVICE = /^[0-9a-f]{16}$/;
const PHASES = ['prepared', 'committed', 'failed'];
const TRUSTS = ['Auto', 'Stage', 'Suggest'];

const FIELDS: Record<keyof WriteJournalEvent, (value: unknown) => boolean> = {
  v: (value) => value === 2,
  id: isUlid,
  actionId: isUlid,
  ts: (value) => Number.isSafeInteger(value) && (value as number) >= EARLIEST_EVENT_TS,
  device: isJournalDevice,
  actor: isWriteActor,
  action: (value) => WRITE_ACTIONS.some((action) => action === value),
  target: (value) => typeof value === 'string' && TARGET.test(value),
  hash_before: isStateHash,
  hash_after: isStateHash,
  source: isToken,
  reason: isToken,
  phase: (value) => PHASES.some((phase) => phase === value),
  trust: (value) => TRUSTS.some((trust) => trust === value),
  proposalId: isProposalId,
  undoOf: isUlid,
};
const OPTIONAL: readonly string[] = ['proposalId', 'undoOf'];

/** A key that no rule knows makes the whole event invalid. */
export function validateWriteJournalEvent(value: unknown): value is WriteJournalEvent {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const event = value as Record<string, unknown>;
  return (
    Object.keys(event).every((key) => Object.hasOwn(FIELDS, key)) &&
    Object.entries(FIELDS).every(([key, isValid]) =>
      Object.hasOwn(event, key) ? isValid(event[key]) : OPTIONAL.includes(key),
    )
  );
}

/** Names one installation's file without telling which device it is. */
export function isJournalDevice(value: unknown): value is string {
  return typeof value === 'string' && DEVICE.test(value);
}

function isStateHash(value: unknown): boolean {
  return value === null || (typeof value === 'string' && HASH.test(value));
}

export interface JournalFileName {
  device: string;
  /** Only a segment that was closed has one; the active file still grows. */
  sealedAt?: number;
}

const JOURNAL_FILE = /^([0-9a-f]{16})(?:\.([0-9]{13})-[0-9a-f]{4})?\.jsonl$/;

export function parseJournalFileName(name: string): JournalFileName | undefined {
  const [, device, sealedAt] = JOURNAL_FILE.exec(name) ?? [];
  if (device === undefined) return undefined;
  return sealedAt === undefined ? { device } : { device, sealedAt: Number(sealedAt) };
}

export function activeJournalName(device: string): string {
  return `${device}.jsonl`;
}

/** The journal files among `names`, each device's lines in the order in which it wrote them. */
export function orderJournalFiles(names: readonly string[]): string[] {
  return names
    .flatMap((name) => {
      const file = parseJournalFileName(name);
      return file ? [{ name, device: file.device, sealedAt: file.sealedAt ?? Infinity }] : [];
    })
    .sort(
      (a, b) =>
        compare(a.device, b.device) || compare(a.sealedAt, b.sealedAt) || compare(a.name, b.name),
    )
    .map(({ name }) => name);
}

function compare<Value extends string | number>(a: Value, b: Value): number {
  return a < b ? -1 : Number(a > b);
}
