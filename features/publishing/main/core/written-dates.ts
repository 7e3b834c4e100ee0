// Dates in words, as people call the pages of a journal: in the languages of the interface, in Chinese
// and in Japanese.

import { LANGUAGES } from '#contract/texts/languages.ts';

const EASTERN_DAY =
  /^(?:\d{4}年)?\d\d?月\d\d?日(?:\P{L}*(?:星期|[周週])?[一二三四五六天月火水木金土日](?:曜日?)?\P{L}*)?$/u;
const EASTERN_MONTH = /^(?:\d{4}年)?\d\d?月$|^\d{4}年$/;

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
  const [month, weekday] = [namesOf({ month: 'long' }), namesOf({ weekday: 'long' })];
  const day = String.raw`\d\d?(?:er)? (?:de )?(?:${month})|(?:${month}) \d\d?`;
  const year = String.raw`,? (?:de )?\d{4}`;
  return {
    day: new RegExp(`^(?:(?:${weekday}),? )?(?:${day})(?:${year})?$`, 'iu'),
    month: new RegExp(`^(?:${month})${year}$`, 'iu'),
  };
}

function namesOf(part: Intl.DateTimeFormatOptions): string {
  // 31 days apart: each month is among them, and each day of the week.
  const days = Array.from({ length: 12 }, (_, at) => Date.UTC(2026, 0, 1 + 31 * at));
  return LANGUAGES.flatMap((language) => {
    const { format } = new Intl.DateTimeFormat(language, { ...part, timeZone: 'UTC' });
    return days.map(format);
  }).join('|');
}
