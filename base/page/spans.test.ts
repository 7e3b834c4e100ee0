import { expect, test } from 'vitest';
import { daysText } from './spans.ts';

test.each([
  [1, '1 jour'],
  [59, '59 jours'],
  [60, '1 mois'],
  [400, '13 mois'],
  [3344, '9 ans'],
])('%i days lie back as "%s"', (days, text) => {
  expect(daysText(days).replace(/\s/g, ' ')).toBe(text);
});
