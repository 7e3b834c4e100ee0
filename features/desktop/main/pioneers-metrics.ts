// How well the assistant answers, in numbers by week: counters that name no note, person or day.

import { utcDateIso } from '#base/common/local-date.ts';
import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord } from '#base/common/records.ts';
import type { PioneersSample } from '#contract/channels/desktop.ts';

export const PIONEERS_FILE = 'pioneers-metrics.json';
const PIONEERS_SCHEMA = 'orvane-pioneers-metrics/1';
const PIONEERS_MAX_WEEKS = 26;

const LATENCY_EDGES_MS = [500, 1000, 2000, 4000, 8000, 16_000] as const;
const BUCKETS = LATENCY_EDGES_MS.length + 1; // the last one is open
/** A longer answer is a broken measurement. */
const MAX_MS = 600_000;
const EFFORT_LEVELS: readonly unknown[] = ['E0', 'E1', 'E2', 'E3', 'E4', 'E5'];

export interface Week {
  turns: number;
  firstToken: number[];
  total: number[];
  citations: Counts<'clean' | 'total'>;
  effort: Counts<'judged' | 'exact' | 'over' | 'under'>;
  one: Counts<'judged' | 'agree'>;
}

type Counts<Name extends string> = Record<Name, number>;

export interface MetricsFile {
  version: 1;
  /** By ISO week, such as "2026-W07", oldest first. */
  weeks: Record<string, Week>;
}

const SAMPLE_CHECKS: { [Name in keyof PioneersSample]-?: (value: unknown) => boolean } = {
  firstTokenMs: isLatency,
  totalMs: isLatency,
  citationsClean: isBoolean,
  effort: (value) =>
    isRecord(value) &&
    Object.keys(value).sort().join() === 'chosen,finished' &&
    effortOf(value.chosen) >= 0 &&
    effortOf(value.finished) >= 0,
  oneAgrees: isBoolean,
};

/** Null for anything but numbers: one unknown member, and text could come along with it. */
export function sanitizeSample(raw: unknown): PioneersSample | null {
  if (!isRecord(raw)) return null;
  const members = Object.entries(raw);
  const isSound = members.every(
    ([name, value]) =>
      Object.hasOwn(SAMPLE_CHECKS, name) && SAMPLE_CHECKS[name as keyof PioneersSample](value),
  );
  return isSound && members.length > 0 ? (raw as PioneersSample) : null;
}

/** The week of a date in UTC: it belongs to the year in which its Thursday lies. */
export function isoWeek(date: Date): string {
  const thursday = new Date(date);
  thursday.setUTCDate(date.getUTCDate() + 4 - (date.getUTCDay() || 7));
  const year = thursday.getUTCFullYear();
  const days = Math.floor((thursday.getTime() - Date.UTC(year, 0, 1)) / 86_400_000);
  return `${year}-W${String(Math.floor(days / 7) + 1).padStart(2, '0')}`;
}

function emptyWeek(): Week {
  return {
    turns: 0,
    firstToken: Array(BUCKETS).fill(0),
    total: Array(BUCKETS).fill(0),
    citations: { clean: 0, total: 0 },
    effort: { judged: 0, exact: 0, over: 0, under: 0 },
    one: { judged: 0, agree: 0 },
  };
}

export function emptyFile(): MetricsFile {
  return { version: 1, weeks: {} };
}

/** The file with one more answer in the week of `now`; the oldest weeks go. */
export function addSample(file: MetricsFile, sample: PioneersSample, now: Date): MetricsFile {
  const key = isoWeek(now);
  const week = structuredClone(file.weeks[key] ?? emptyWeek());
  const { firstTokenMs, totalMs, citationsClean, effort, oneAgrees } = sample;
  week.turns++;
  if (firstTokenMs !== undefined) week.firstToken[bucketOf(firstTokenMs)]!++;
  if (totalMs !== undefined) week.total[bucketOf(totalMs)]!++;
  if (citationsClean !== undefined) {
    week.citations.total++;
    if (citationsClean) week.citations.clean++;
  }
  if (effort) {
    const excess = effortOf(effort.chosen) - effortOf(effort.finished);
    week.effort.judged++;
    week.effort[excess === 0 ? 'exact' : excess > 0 ? 'over' : 'under']++;
  }
  if (oneAgrees !== undefined) {
    week.one.judged++;
    if (oneAgrees) week.one.agree++;
  }
  const weeks = Object.entries({ ...file.weeks, [key]: week });
  weeks.sort(([a], [b]) => (a < b ? -1 : 1));
  return { version: 1, weeks: Object.fromEntries(weeks.slice(-PIONEERS_MAX_WEEKS)) };
}

/** Damaged or foreign text gives the empty file: it is never half read. */
export function parseFile(text: string): MetricsFile {
  const stored = parseRecord(text);
  if (stored?.version !== 1 || !isRecord(stored.weeks)) return emptyFile();
  const weeks: MetricsFile['weeks'] = {};
  for (const [key, raw] of Object.entries(stored.weeks)) {
    const week = parseWeek(raw);
    if (!week || !/^\d{4}-W\d{2}$/.test(key)) return emptyFile();
    weeks[key] = week;
  }
  return { version: 1, weeks };
}

function parseWeek(raw: unknown): Week | null {
  if (!isRecord(raw) || !isCount(raw.turns)) return null;
  const { turns } = raw;
  const [firstToken, total] = [histogramOf(raw.firstToken), histogramOf(raw.total)];
  const citations = countsOf(raw.citations, ['clean', 'total']);
  const effort = countsOf(raw.effort, ['judged', 'exact', 'over', 'under']);
  const one = countsOf(raw.one, ['judged', 'agree']);
  return firstToken && total && citations && effort && one
    ? { turns, firstToken, total, citations, effort, one }
    : null;
}

/** Upper edge of the bucket that holds the quantile; null in the open one, and without answers. */
export function quantileUpperEdge(histogram: readonly number[], quantile: number): number | null {
  const wanted = quantile * histogram.reduce((sum, count) => sum + count, 0);
  if (wanted === 0) return null;
  let sum = 0;
  const bucket = histogram.findIndex((count) => (sum += count) >= wanted);
  return LATENCY_EDGES_MS[bucket] ?? null;
}

/** What a person may hand on. */
export function buildExport({ weeks }: MetricsFile, exportedAt: Date) {
  return {
    schema: PIONEERS_SCHEMA,
    exportedAt: utcDateIso(exportedAt),
    contains: 'aggregates only — counters per ISO week; no text, title, path or identifier',
    weeks: Object.entries(weeks).map(
      ([week, { turns, firstToken, total, citations, effort, one }]) => ({
        week,
        turns,
        latency: {
          edgesMs: LATENCY_EDGES_MS,
          firstToken,
          total,
          firstTokenP50UpToMs: quantileUpperEdge(firstToken, 0.5),
          firstTokenP90UpToMs: quantileUpperEdge(firstToken, 0.9),
          totalP50UpToMs: quantileUpperEdge(total, 0.5),
          totalP90UpToMs: quantileUpperEdge(total, 0.9),
        },
        cleanCitationRate: rate(citations.clean, citations.total),
        citations,
        effortAccuracy: rate(effort.exact, effort.judged),
        effort,
        oneAgreement: rate(one.agree, one.judged),
        one,
      }),
    ),
  };
}

function rate(part: number, whole: number): number | null {
  return whole === 0 ? null : Math.round((part / whole) * 10_000) / 10_000;
}

function bucketOf(ms: number): number {
  const bucket = LATENCY_EDGES_MS.findIndex((edge) => ms <= edge);
  return bucket < 0 ? BUCKETS - 1 : bucket;
}

function effortOf(level: unknown): number {
  return EFFORT_LEVELS.indexOf(level);
}

function isLatency(value: unknown): boolean {
  return typeof value === 'number' && value >= 0 && value <= MAX_MS;
}

function isBoolean(value: unknown): boolean {
  return typeof value === 'boolean';
}

function isCount(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0;
}

function histogramOf(value: unknown): number[] | null {
  return Array.isArray(value) && value.length === BUCKETS && value.every(isCount) ? value : null;
}

function countsOf<Name extends string>(value: unknown, names: Name[]): Counts<Name> | null {
  if (!isRecord(value) || !names.every((name) => isCount(value[name]))) return null;
  return Object.fromEntries(names.map((name) => [name, value[name]])) as Counts<Name>;
}
