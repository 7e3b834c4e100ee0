import { expect, test } from 'vitest';
import {
  addSample,
  buildExport,
  emptyFile,
  isoWeek,
  parseFile,
  quantileUpperEdge,
  sanitizeSample,
} from './pioneers-metrics.ts';

const MONDAY = new Date('2026-03-02T00:00:00Z');

test.each([
  ['a text beside a number', { totalMs: 1, note: 'x' }],
  ['nothing', {}],
  ['a broken measurement', { totalMs: 600_001 }],
  ['a third fact on the effort', { effort: { chosen: 'E1', finished: 'E1', why: 'x' } }],
  ['an unknown effort', { effort: { chosen: 'E1', finished: 'E9' } }],
  ['a member of every object', JSON.parse('{"__proto__": 1}')],
  ['a list', [1]],
])('only numbers are counted, not %s', (_case, sample) => {
  expect(sanitizeSample(sample)).toBeNull();
});

test.each([
  ['2021-01-03', '2020-W53'],
  ['2024-12-30', '2025-W01'],
  ['2026-12-31', '2026-W53'],
  ['2026-03-02T00:30:00+02:00', '2026-W09'],
])('%s lies in %s', (date, week) => {
  expect(isoWeek(new Date(date))).toBe(week);
});

test('answers are counted by how long they took and what their effort turned out to be', () => {
  let file = emptyFile();
  for (const totalMs of [500, 500.5, 16_000, 16_001]) file = addSample(file, { totalMs }, MONDAY);
  for (const [chosen, finished] of [
    ['E2', 'E4'],
    ['E3', 'E1'],
    ['E0', 'E0'],
  ] as const) {
    file = addSample(file, { effort: { chosen, finished }, citationsClean: chosen > 'E0' }, MONDAY);
  }
  const week = file.weeks['2026-W10']!;
  expect(week.total).toEqual([1, 1, 0, 0, 0, 1, 1]);
  expect(week.effort).toEqual({ judged: 3, exact: 1, over: 1, under: 1 });
  expect(parseFile(JSON.stringify(file))).toEqual(file);
  expect(buildExport(file, MONDAY)).toMatchObject({
    exportedAt: '2026-03-02',
    weeks: [{ turns: 7, cleanCitationRate: 0.6667, effortAccuracy: 0.3333, oneAgreement: null }],
  });
});

test('half a year is kept', () => {
  let file = emptyFile();
  for (let week = 0; week < 27; week++) {
    const date = new Date(MONDAY.getTime() + week * 7 * 86_400_000);
    file = addSample(file, { totalMs: 1 }, date);
  }
  expect(Object.keys(file.weeks)).toHaveLength(26);
  expect(addSample(file, { totalMs: 1 }, MONDAY)).toEqual(file);
});

test.each([
  ['a newer version', '{"version":2,"weeks":{}}'],
  ['a foreign week', '{"version":1,"weeks":{"202610":{}}}'],
  ['no JSON', '{'],
])('a file with %s is never half read', (_case, text) => {
  expect(parseFile(text)).toEqual(emptyFile());
});

test.each([
  ['mostly fast', [9, 0, 0, 0, 0, 0, 1], 500, 500],
  ['all too slow', [0, 0, 0, 0, 0, 0, 3], null, null],
  ['none', [0, 0, 0, 0, 0, 0, 0], null, null],
])('half and nine tenths of the answers: %s', (_case, histogram, half, most) => {
  expect(quantileUpperEdge(histogram, 0.5)).toBe(half);
  expect(quantileUpperEdge(histogram, 0.9)).toBe(most);
});
