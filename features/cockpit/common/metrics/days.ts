// Days and months of the business figures: of Greenwich, so that no change of clocks moves them.

import { utcDateIso } from '#base/common/local-date.ts';

const DAY_MS = 86_400_000;
const DEFAULT_WINDOW_DAYS = 30;
const MAX_WINDOW_DAYS = 550; // a year and a half

/** Both days belong to it. */
export interface DayWindow {
  from: string;
  to: string;
  days: number;
}

/** True for days that exist: not for `2026-02-30`. */
export function isValidDateKey(value: unknown): value is string {
  if (typeof value !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(value)) return false;
  const time = Date.parse(`${value}T00:00:00Z`);
  return !Number.isNaN(time) && utcDateIso(time) === value;
}

export function isValidMonthKey(value: unknown): value is string {
  return typeof value === 'string' && /^\d{4}-(?:0[1-9]|1[0-2])$/.test(value);
}

export function monthKeyOf(day: string): string {
  return day.slice(0, 7);
}

export function shiftDate(day: string, days: number): string {
  return utcDateIso(Date.parse(`${day}T00:00:00Z`) + days * DAY_MS);
}

/** The last days up to `today`; what is no number means a month. */
export function windowBounds(today: string, wanted: unknown): DayWindow {
  const whole = Number.isFinite(wanted) ? Math.floor(wanted as number) : DEFAULT_WINDOW_DAYS;
  const days = Math.min(Math.max(whole, 1), MAX_WINDOW_DAYS);
  return { from: shiftDate(today, 1 - days), to: today, days };
}
