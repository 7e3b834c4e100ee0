import { expect, test } from 'vitest';
import { monthTotal, totalBetween } from './totals.ts';

const point = (date: string, bySource: Record<string, number>) => ({
  date,
  value: Object.values(bySource).reduce((sum, value) => sum + value, 0),
  bySource: Object.entries(bySource).map(([source, value]) => ({ source, value })),
});

test('a total of the month so far is no day’s figure', () => {
  const points = [
    point('2026-04-20', { openai: 400 }),
    point('2026-04-30', { openai: 900, 'orvane-local': 5 }),
    point('2026-05-01', { openai: 10, 'orvane-local': 5 }),
    point('2026-05-09', { openai: 300, 'orvane-local': 7 }),
  ];
  expect(monthTotal(points, '2026-05')).toBe(312);
  expect(monthTotal(points, '2026-05', 'openai')).toBe(300);
  expect(monthTotal(points, '2026-06')).toBe(0);
  // From the middle of April on: what April added since, and May.
  expect(totalBetween(points, '2026-04-25', '2026-05-09')).toBe(500 + 300 + 17);
});
