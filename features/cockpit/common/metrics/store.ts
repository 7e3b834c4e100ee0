// The stored figures as a document, and how new points join them. Nothing here changes what it is given.

import { messageOf } from '#base/common/message-of.ts';
import { isNumber, isRecord, listOf } from '#base/common/records.ts';
import { isValidDateKey, isValidMonthKey, monthKeyOf } from './days.ts';
import {
  DERIVED_INPUTS,
  isDerivedMetricId,
  isMetricId,
  isMetricSource,
  isStorableMetricId,
  type MetricPoint,
  type StorableMetricId,
} from './ids.ts';

const STORE_VERSION = 1;

export type StoredPoint = Omit<MetricPoint, 'metricId'>;

export interface MetricsStore {
  version: number;
  /** The day on which the notes of the months were last written. */
  lastSnapshotDate: string | null;
  /** Months whose note is older than their figures. */
  pendingMonths: string[];
  /** One point at most for a day and a source; by day, then by source. */
  series: { [Id in StorableMetricId]?: StoredPoint[] };
}

export interface RejectedPoint {
  /** Its place among those that were sent. */
  index: number;
  reason: string;
}

export function emptyStore(): MetricsStore {
  return { version: STORE_VERSION, lastSnapshotDate: null, pendingMonths: [], series: {} };
}

/** Keeps whatever is sound. `reason` says what was not; null when nothing is missing. */
export function parseStore(text: string | null): {
  store: MetricsStore;
  dropped: number;
  reason: string | null;
} {
  const store = emptyStore();
  if (text === null) return { store, dropped: 0, reason: null };
  if (text.trim() === '') return { store, dropped: 0, reason: 'empty file' };
  let root: unknown;
  try {
    root = JSON.parse(text);
  } catch (error) {
    return { store, dropped: 0, reason: `invalid JSON: ${messageOf(error)}` };
  }
  if (!isRecord(root)) return { store, dropped: 0, reason: 'root is not an object' };

  const problems: string[] = [];
  let dropped = 0;
  if (isRecord(root.series)) {
    for (const [id, stored] of Object.entries(root.series)) {
      if (!isStorableMetricId(id)) {
        problems.push(`series "${id}" ignored (unknown or derived metric)`);
      } else if (!Array.isArray(stored)) {
        problems.push(`series "${id}" ignored (not an array)`);
      } else {
        const points = new Map(stored.filter(isStoredPoint).map((point) => [keyOf(point), point]));
        dropped += stored.length - points.size;
        if (points.size > 0) store.series[id] = inOrder([...points.values()].map(plainPoint));
      }
    }
  } else if (root.series !== undefined) problems.push('"series" is not an object');
  if (dropped > 0) problems.push(`${dropped} invalid point(s) dropped`);

  if (isNumber(root.version)) store.version = root.version;
  if (isValidDateKey(root.lastSnapshotDate)) store.lastSnapshotDate = root.lastSnapshotDate;
  store.pendingMonths = union(listOf(root.pendingMonths).filter(isValidMonthKey));
  return { store, dropped, reason: problems.join('; ') || null };
}

/** The same figures give the same bytes. */
export function serializeStore({
  version,
  lastSnapshotDate,
  pendingMonths,
  series,
}: MetricsStore): string {
  const filled = Object.entries(series)
    .filter(([, points]) => points.length > 0)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([id, points]) => [id, inOrder(points.map(plainPoint))]);
  const months = union(pendingMonths);
  const document = { version, lastSnapshotDate, pendingMonths: months };
  return `${JSON.stringify({ ...document, series: Object.fromEntries(filled) }, null, 2)}\n`;
}

/**
 * A point replaces the one of its day and source. One that cannot be used is named in `rejected`, and
 * the others join all the same.
 */
export function upsertPoints(store: MetricsStore, batch: unknown) {
  const series = { ...store.series };
  const rejected: RejectedPoint[] = [];
  const months = new Set<string>();
  let applied = 0;
  let unchanged = 0;
  if (!Array.isArray(batch)) rejected.push({ index: -1, reason: 'batch is not an array' });
  for (const [index, sent] of listOf(batch).entries()) {
    const reason = faultOf(sent);
    if (reason !== undefined) {
      rejected.push({ index, reason });
      continue;
    }
    const { metricId, ...point } = sent as MetricPoint;
    const points = series[metricId] ?? [];
    const former = points.find(
      ({ date, source }) => date === point.date && source === point.source,
    );
    if (former?.value === point.value) {
      unchanged++;
      continue;
    }
    series[metricId] = inOrder([
      ...points.filter((stored) => stored !== former),
      plainPoint(point),
    ]);
    months.add(monthKeyOf(point.date));
    applied++;
  }
  const pendingMonths = union([...store.pendingMonths, ...months]);
  return { store: { ...store, series, pendingMonths }, applied, unchanged, rejected };
}

/** The months whose notes are to be written now: at most once a day, and then this month's too. */
export function dueMonths({ lastSnapshotDate, pendingMonths }: MetricsStore, today: string) {
  if (lastSnapshotDate === today || pendingMonths.length === 0) return [];
  return union([...pendingMonths, monthKeyOf(today)]);
}

function faultOf(sent: unknown): string | undefined {
  if (!isRecord(sent)) return 'not an object';
  const { metricId, date, value, source } = sent;
  if (!isMetricId(metricId)) return `unknown metric: ${inWords(metricId)}`;
  if (isDerivedMetricId(metricId)) {
    const inputs = DERIVED_INPUTS[metricId].join(', ');
    return `"${metricId}" is derived — computed at read from ${inputs}, never stored`;
  }
  if (!isValidDateKey(date)) return `invalid date: ${inWords(date)}`;
  if (!isNumber(value)) return `invalid value: ${inWords(value)}`;
  if (!isMetricSource(source)) return `unknown source: ${inWords(source)}`;
  return undefined;
}

/** A record that a page sends may bring a `toString` of its own. */
function inWords(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

function isStoredPoint(value: unknown): value is StoredPoint {
  return (
    isRecord(value) &&
    isValidDateKey(value.date) &&
    isNumber(value.value) &&
    isMetricSource(value.source)
  );
}

function plainPoint({ date, value, source }: StoredPoint): StoredPoint {
  return { date, value, source };
}

function keyOf({ date, source }: StoredPoint): string {
  return `${date} ${source}`;
}

function inOrder(points: StoredPoint[]): StoredPoint[] {
  return points.sort((a, b) =>
    a.date === b.date ? (a.source < b.source ? -1 : 1) : a.date < b.date ? -1 : 1,
  );
}

function union(months: readonly string[]): string[] {
  return [...new Set(months)].sort();
}
