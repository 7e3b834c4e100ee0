// Days as people say them, in French, English and Spanish: notes of a day are called `2026-12-02`.

import { MONTH_NAMES } from '#base/common/prose/calendar-names.ts';
import { foldText } from './text.ts';

const LEAST_LETTERS = 3;

const DAY = String.raw`(?<day>\d{1,2})(?:er|st|nd|rd|th)?`;
const MONTH = '(?<name>[a-z]+)';
const YEAR = String.raw`(?:,? (?:del? )?(?<year>\d{4}))?`;
const SAID = [
  new RegExp(`^${DAY} (?:de |of )?${MONTH}${YEAR}$`),
  new RegExp(`^${MONTH} ${DAY}${YEAR}$`),
];
const WRITTEN = /^(\d{1,2})[/. -](\d{1,2})[/. -](\d{4})$/;

/** The days that a text may mean, as `2026-12-02`; as `-12-02` where it names no year. */
export function typedDays(text: string): string[] {
  const typed = foldText(text).trim().replace(/\s+/g, ' ');
  const [, first, second, year] = WRITTEN.exec(typed) ?? [];
  if (year) {
    const days = [
      isoDay(year, Number(second), Number(first)),
      isoDay(year, Number(first), Number(second)),
    ];
    return [...new Set(days.filter((day) => day !== undefined))];
  }
  const said = SAID.map((form) => form.exec(typed)?.groups).find((found) => found !== undefined);
  const day = said && isoDay(said.year ?? '', monthOf(said.name!), Number(said.day));
  return day ? [day] : [];
}

/** From 1; 0 for what is no month, or may be several. */
function monthOf(name: string): number {
  if (name.length < LEAST_LETTERS) return 0;
  const meant = new Set<number>();
  for (const [known, month] of MONTH_NAMES) if (known.startsWith(name)) meant.add(month);
  return meant.size === 1 ? [...meant][0]! + 1 : 0;
}

function isoDay(year: string, month: number, day: number): string | undefined {
  if (month < 1 || month > 12 || day < 1 || day > 31) return undefined;
  const [mm, dd] = [month, day].map((part) => String(part).padStart(2, '0'));
  return `${year}-${mm}-${dd}`;
}
