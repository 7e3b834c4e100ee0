// Dates in words, as people call the pages of a journal.

import { LANGUAGES } from '#contract/texts/languages.ts';

/** Those of the interface, and others in which Orvane knows a journal by its name. */
const WRITTEN_IN = [...LANGUAGES, ...'de it pt nl sv da nb pl ru uk tr el'.split(' ')];
/** In Chinese, Japanese and Korean. */
const EASTERN_DAY =
  /^(?:\d{4}[年년] ?)?\d\d?[月월] ?\d\d?[日일](?:\P{L}*(?:星期|[周週])?[一二三四五六天月火水木金土日월화수목금토일](?:曜日?|요일)?\P{L}*)?$/u;
const EASTERN_MONTH = /^(?:\d{4}[年년] ?)?\d\d?[月월]$|^\d{4}[年년]$/;

let patterns: { day: RegExp; month: RegExp } | undefined;

/** "mardi 3 mars 2026", "March 3", "3月3日（火）". */
export function isDayInWords(name: string): boolean {
  const text = name.normalize('NFKC');
  return written().day.test(text) || EASTERN_DAY.test(text);
}

/** The same, or "mars 2026", "3月". A month alone may be somebody's name where it has no number. */
export function isDateInWords(name: string): boolean {
  const text = name.normalize('NFKC');
  return isDayInWords(text) || written().month.test(text) || EASTERN_MONTH.test(text);
}

function written() {
  return (patterns ??= makePatterns());
}

function makePatterns() {
  const [month, weekday] = [namesOf('month'), namesOf('weekday')];
  const day = String.raw`\d\d?(?:er|\.)? (?:de )?(?:${month})|(?:${month}) \d\d?`;
  const year = String.raw`,? (?:de )?\d{4}`;
  return {
    day: new RegExp(`^(?:(?:${weekday}),? )?(?:${day})(?:${year})?$`, 'iu'),
    month: new RegExp(`^(?:${month})${year}$`, 'iu'),
  };
}

function namesOf(part: 'month' | 'weekday'): string {
  // 31 days apart: each month is among them, and each day of the week.
  const days = Array.from({ length: 12 }, (_, at) => Date.UTC(2026, 0, 1 + 31 * at));
  // Some languages have another form of a month beside the number of a day.
  const shapes = [{ [part]: 'long' }, { weekday: 'long', day: 'numeric', month: 'long' }] as const;
  const names = WRITTEN_IN.flatMap((language) =>
    shapes.flatMap((shape) => {
      const format = new Intl.DateTimeFormat(language, { ...shape, timeZone: 'UTC' });
      return days.flatMap((day) => format.formatToParts(day).filter(({ type }) => type === part));
    }),
  );
  return [...new Set(names.map(({ value }) => value))].join('|');
}
