// How long something takes or lies back, in words that people use: "12 days", "5 months", "4 years".

import { currentLocale } from './i18n.ts';

const UNITS = [
  { unit: 'year', days: 365.25, from: 730 },
  { unit: 'month', days: 30.44, from: 60 },
  { unit: 'day', days: 1, from: 0 },
] as const;

export function daysText(days: number): string {
  const { unit, days: length } = UNITS.find(({ from }) => days >= from) ?? UNITS[2];
  const format = { style: 'unit', unit, unitDisplay: 'long', maximumFractionDigits: 0 } as const;
  return new Intl.NumberFormat(currentLocale(), format).format(Math.floor(days / length));
}
