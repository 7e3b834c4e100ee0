// When a note was really made and last touched. A copy or an import gives many files one time, which
// says nothing of any of them.

import { isNumber } from '#base/common/records.ts';
import { DAY_MS, MINUTE_MS } from '../rules.ts';

export interface PhaseNote {
  path: string;
  title: string;
  /** Milliseconds since the epoch. */
  mtime?: number | undefined;
  birthtime?: number | undefined;
  /** As its header has it. */
  frontmatterCreated?: unknown;
}

/** Paths of the notes whose time was stamped with many others'. */
export interface BulkStamps {
  bulkMtime: ReadonlySet<string>;
  bulkBirthtime: ReadonlySet<string>;
}

export const NO_STAMPS: BulkStamps = { bulkMtime: new Set(), bulkBirthtime: new Set() };

const BULK_STAMP_MIN_NOTES = 20;
const BULK_STAMP_WINDOW_MS = MINUTE_MS;
const DORMANT_DAYS = 30;

export function isValidTime(value: unknown): value is number {
  return isNumber(value) && value > 0;
}

export function findBulkTimestamps(notes: readonly PhaseNote[]): BulkStamps {
  return { bulkMtime: stampedBy('mtime', notes), bulkBirthtime: stampedBy('birthtime', notes) };
}

function stampedBy(field: 'mtime' | 'birthtime', notes: readonly PhaseNote[]): Set<string> {
  const timed = notes
    .flatMap(({ path, [field]: time }) => (isValidTime(time) ? { path, time } : []))
    .sort((a, b) => a.time - b.time);
  const stamped = new Set<string>();
  let open = 0;
  let marked = 0; // all before it were looked at
  for (const [at, { time }] of timed.entries()) {
    while (time - timed[open]!.time > BULK_STAMP_WINDOW_MS) open++;
    if (at - open + 1 < BULK_STAMP_MIN_NOTES) continue;
    for (marked = Math.max(marked, open); marked <= at; marked++) stamped.add(timed[marked]!.path);
  }
  return stamped;
}

/** Null when nothing tells. */
export function noteCreatedAt(note: PhaseNote, stamps: BulkStamps = NO_STAMPS): number | null {
  return parseDateValue(note.frontmatterCreated) ?? fileTimeOf(note, stamps);
}

/** Null when nothing tells. */
export function noteActivityTime(note: PhaseNote, stamps: BulkStamps = NO_STAMPS): number | null {
  const { path, mtime } = note;
  if (isValidTime(mtime) && !stamps.bulkMtime.has(path)) return mtime;
  return parseDateValue(note.frontmatterCreated) ?? fileTimeOf(note, stamps);
}

function fileTimeOf({ path, mtime, birthtime }: PhaseNote, stamps: BulkStamps): number | null {
  if (isValidTime(mtime) && !stamps.bulkMtime.has(path)) return mtime;
  return isValidTime(birthtime) && !stamps.bulkBirthtime.has(path) ? birthtime : null;
}

export function countDormantNotes(
  notes: readonly PhaseNote[],
  now: number,
  stamps = findBulkTimestamps(notes),
): number {
  return notes.filter((note) => {
    const time = noteActivityTime(note, stamps);
    return time !== null && time <= now - DORMANT_DAYS * DAY_MS;
  }).length;
}

/** A day is the user's own midnight; null for what is no date. */
export function parseDateValue(value: unknown): number | null {
  if (isValidTime(value)) return value;
  if (typeof value !== 'string') return null;
  const text = value.trim().replace(/^["']|["']$/g, '');
  const [isDay, ...parts] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text) ?? [];
  if (isDay !== undefined) {
    const [year = 0, month = 0, day = 0] = parts.map(Number);
    const date = new Date(year, month - 1, day);
    return date.getMonth() === month - 1 && date.getDate() === day ? date.getTime() : null;
  }
  if (!/^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/.test(text)) return null;
  const time = Date.parse(text.replace(' ', 'T'));
  return isValidTime(time) ? time : null;
}
