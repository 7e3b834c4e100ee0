// Dates in words, as people call the pages of a journal, in the languages of the interface.

import { LANGUAGES } from '#contract/texts/languages.ts';

let patterns: { day: RegExp; month: RegExp } | undefined;

/** "mardi 3 mars 2026", "March 3". */
export function isDayInWords(name: string): boolean {
  return written().day.test(name.normalize('NFC'));
}

/** The same, or "mars 2026". A month alone may be somebody's name. */
export function isDateInWords(name: string): boolean {
  return isDayInWords(name) || written().month.test(name.normalize('NFC'));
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
