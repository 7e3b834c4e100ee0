// Questions about the calendar, answered by code in the user's own days.

import { utcDateIso } from '#base/common/local-date.ts';
import type { ComputedResult } from './calc.ts';

const OPERATIONS = ['today', 'add', 'diff', 'weekday'];
const DAY_MS = 86_400_000;
const MOST_DAYS = 36_600;
const WEEKDAYS = ['dimanche', 'lundi', 'mardi', 'mercredi', 'jeudi', 'vendredi', 'samedi'];

export interface DateParameters {
  /** Today, when it is missing. */
  date?: string | undefined;
  days?: number | undefined;
  to?: string | undefined;
}

export function runDateTool(
  operation: string,
  { date, days, to }: DateParameters,
  now: Date,
): ComputedResult {
  if (!OPERATIONS.includes(operation)) {
    return invalid(`op doit être un de : ${OPERATIONS.join(', ')}`);
  }
  const today = dayOf(now);
  const base = date?.trim() ? parseDay(date) : today;
  if (base === undefined) return invalid('« date » au format AAAA-MM-JJ');
  switch (operation) {
    case 'today':
      return { ok: true, text: todayLine(now) };
    case 'weekday':
      return { ok: true, text: describeDay(base) };
    case 'add': {
      if (days === undefined || !Number.isInteger(days) || Math.abs(days) > MOST_DAYS) {
        return invalid('« days » : un entier (négatif permis)');
      }
      const sum = `${describeDay(base)} ${days < 0 ? '−' : '+'} ${Math.abs(days)} jour(s)`;
      return { ok: true, text: `${sum} = ${describeDay(base + days * DAY_MS)}` };
    }
    default: {
      const end = parseDay(to ?? '');
      if (end === undefined) return invalid('« to » au format AAAA-MM-JJ');
      const count = Math.round((end - base) / DAY_MS);
      return {
        ok: true,
        text: `De ${describeDay(base)} à ${describeDay(end)} : ${count} jour(s)`,
      };
    }
  }
}

export function todayLine(now = new Date()): string {
  return `Aujourd'hui : ${describeDay(dayOf(now))}`;
}

function invalid(reason: string): ComputedResult {
  return { ok: false, error: `invalid_params:date — ${reason}` };
}

/** Days count as midnights in UTC, where each one has 24 hours. */
function dayOf(now: Date): number {
  return Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
}

function parseDay(text: string): number | undefined {
  const day = text.trim();
  if (!/^\d{4}-\d{2}-\d{2}$/.test(day)) return undefined;
  const time = Date.parse(`${day}T00:00:00Z`);
  return Number.isNaN(time) || utcDateIso(time) !== day ? undefined : time;
}

function describeDay(time: number): string {
  return `${utcDateIso(time)} (${WEEKDAYS[new Date(time).getUTCDay()]})`;
}
