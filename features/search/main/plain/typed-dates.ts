// Days as people say them, in French, English and Spanish: notes of a day are called `2026-12-02`.

import { MONTH_NAMES, WEEKDAY_NAMES } from '#base/common/prose/calendar-names.ts';
import { foldText } from '../text.ts';

export interface TypedDate {
  /** `2026-12-02`; `-12-02` where no year is named, `2026-12` for a month. */
  date: string;
  /** What was typed beside it, folded and without the day of the week. */
  rest: string;
}

const LEAST_LETTERS = 3;

const DAY = String.raw`(?<day>\d{1,2})(?:er|st|nd|rd|th)?`;
const MONTH = '(?<name>[a-z]+)';
const YEAR = String.raw`(?<year>\d{4})`;
const MAYBE_YEAR = `(?:,? (?:del? )?${YEAR})?`;
const inText = (form: string) => new RegExp(`(?<![a-z0-9])${form}(?![a-z0-9])`, 'g');
const SAID = [
  inText(`${DAY} (?:de |of )?${MONTH}${MAYBE_YEAR}`),
  inText(`${MONTH} ${DAY}${MAYBE_YEAR}`),
];
const MONTH_OF_YEAR = inText(`${MONTH} (?:del? )?${YEAR}`);
const WRITTEN = /(?<![\d/.-])(\d{1,2})[/. -](\d{1,2})[/. -](\d{4})(?![\d/.-])/;
/** These may be other things, such as halves, when they stand in a sentence. */
const SHORT = /^(\d{1,2})\/(\d{1,2})(?:\/(\d\d))?$/;
const IN_ONE_GO = /^(\d{4})(\d\d)(\d\d)$/;

/** The days or the month that a text names. */
export function typedDates(text: string): TypedDate[] {
  const typed = foldText(text).trim().replace(/\s+/g, ' ');
  const [written, first, second, year = ''] =
    WRITTEN.exec(typed) ??
    SHORT.exec(typed)?.map((part = '', at) => (at === 3 && part ? `20${part}` : part)) ??
    [];
  if (written) {
    const days = [
      isoDay(year, Number(second), Number(first)),
      isoDay(year, Number(first), Number(second)),
    ];
    return [...new Set(days)].flatMap((date) => (date ? besides(date, written) : []));
  }
  const [inOneGo, ...parts] = IN_ONE_GO.exec(typed) ?? [];
  const day = inOneGo && isoDay(parts[0]!, Number(parts[1]), Number(parts[2]));
  if (day) return besides(day, inOneGo);
  for (const form of [...SAID, MONTH_OF_YEAR]) {
    for (const { 0: said, groups } of typed.matchAll(form)) {
      const month = monthOf(groups!.name!);
      const date = isoDay(groups!.year ?? '', month, Number(groups!.day ?? 1));
      if (date) return besides(groups!.day ? date : date.slice(0, -3), said);
    }
  }
  return [];

  function besides(date: string, said: string): TypedDate[] {
    const others = typed.replace(said, ' ').split(' ');
    return [{ date, rest: others.filter((word) => !WEEKDAY_NAMES.has(word)).join(' ') }];
  }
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
