// The months and the days of the week as people write them, in all languages of Orvane.

import { LANGUAGES } from '#contract/texts/languages.ts';
import { foldForMatch } from './fold.ts';

/** Folded names, with their places in the year, from 0. */
export const MONTH_NAMES = namesOf({ month: 'long' }, 12, (month) => Date.UTC(2024, month));
/** Folded names, with their places in the week, from Sunday. */
export const WEEKDAY_NAMES = namesOf({ weekday: 'long' }, 7, (day) => Date.UTC(2024, 0, 7 + day));

function namesOf(
  format: Intl.DateTimeFormatOptions,
  count: number,
  timeOf: (index: number) => number,
): ReadonlyMap<string, number> {
  const names = LANGUAGES.flatMap((language) => {
    const { format: write } = new Intl.DateTimeFormat(language, { ...format, timeZone: 'UTC' });
    return Array.from({ length: count }, (_, index) => [write(timeOf(index)), index] as const);
  });
  return new Map(names.map(([name, index]) => [foldForMatch(name), index]));
}
