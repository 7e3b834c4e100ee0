/*
 * Checks the business figures from end to end: points go into a store, the store goes to text and
 * back, and series, changes, month totals and notes are read out of it. Most figures are written
 * as short rows, which `storeOf` turns into a store and `valuesOf` reads back as pairs of day and
 * value. `today` is passed in as a fixed day, so results do not depend on the clock. The cases
 * share no store that changes; the one fixture used by several tests is only read.
 */
import { describe, expect, test } from 'vitest';
import { isValidDateKey, isValidMonthKey, shiftDate, windowBounds } from './days.ts';
import type { MetricId, MetricPoint, MetricSource, StorableMetricId } from './ids.ts';
import { formatMetricValue, renderMonth } from './month-note.ts';
import { monthSlice, monthTotal, readSeries, summarize, totalBetween } from './read.ts';
import { dueMonths, emptyStore, parseStore, serializeStore, upsertPoints } from './store.ts';

/**
 * Only storable figures fit here. A test that wants a derived or unknown one has to overwrite the
 * field of a finished point.
 */
type Row = [metricId: StorableMetricId, date: string, value: number, source?: MetricSource];

/**
 * Without a source a point counts as `manual`, which stands first in `SOURCE_PRIORITY` and so wins
 * over any other source of a rate.
 */
const point = ([metricId, date, value, source = 'manual']: Row): MetricPoint => ({
  metricId,
  date,
  value,
  source,
});
/**
 * Keeps the store alone and drops the list of rejected points: a mistyped row would not fail here,
 * but show up later as a missing value.
 */
const storeOf = (...rows: Row[]) => upsertPoints(emptyStore(), rows.map(point)).store;
/**
 * Ninety days that end on 31 August begin on 3 June, so rows dated outside that span would not be
 * read back.
 */
const valuesOf = (store: ReturnType<typeof storeOf>, id: MetricId) =>
  readSeries(store, { today: '2026-08-31', days: 90, ids: [id] }).series[0]!.points.map(
    ({ date, value }) => [date, value],
  );

test('days and months that do not exist are no keys', () => {
  // The first is a real leap day. The second has the right pattern but names no day, so only the
  // comparison with the parsed date can catch it. The others lack a zero, begin with a space or
  // are no string.
  const days = ['2024-02-29', '2026-02-30', '2026-2-03', '2026-02-3', ' 2026-02-03', 20260203];
  expect(days.map(isValidDateKey)).toEqual([true, false, false, false, false, false]);
  expect(['2026-12', '2026-13', '2026-00'].map(isValidMonthKey)).toEqual([true, false, false]);
  // Counted in UTC days: 30 March less 29 is 1 March, and one more is 28 February, as 2026 is no
  // leap year. A change of clocks in between must not shift the result.
  expect(shiftDate('2026-03-30', -30)).toBe('2026-02-28');
  // Zero and negative lengths rise to 1, 2.9 is floored to 2, and 10,000 is cut to 550. `NaN` and
  // the string '7' are not finite numbers, so they get the default of 30.
  const lengths = [0, -3, 2.9, Number.NaN, 10_000, '7'];
  expect(lengths.map((days) => windowBounds('2026-08-01', days).days)).toEqual([
    ...[1, 1, 2, 30, 550, 30],
  ]);
});

test('a point joins once, and a wrong one keeps no other out', () => {
  // The first two share figure, day and source, so the second must replace the first. `toString`
  // is a name that every plain object inherits, which a careless lookup would take for a known
  // source. The object whose `toString` is 1 throws when turned into a string, so the message
  // about it has to be built another way.
  const batch = [
    point(['revenue', '2026-08-02', 100, 'stripe']),
    point(['revenue', '2026-08-02', 120, 'stripe']),
    { ...point(['revenue', '2026-08-01', 1]), metricId: 'conversion' },
    { ...point(['revenue', '2026-08-01', 1]), source: 'toString' },
    { ...point(['revenue', '2026-08-01', 1]), metricId: { toString: 1 } },
    point(['revenue', '2026-08-01', Number.POSITIVE_INFINITY]),
    null,
  ];
  const first = upsertPoints(emptyStore(), batch);
  // Both stripe points count as applied, although the 120 takes the place of the 100 and one point
  // remains.
  expect(first).toMatchObject({ applied: 2, unchanged: 0 });
  expect(first.store.series.revenue).toEqual([
    { date: '2026-08-02', value: 120, source: 'stripe' },
  ]);
  // The reasons come in the order of the batch, and none of these entries stops the ones after it.
  expect(first.rejected.map(({ reason }) => reason)).toEqual([
    '"conversion" is derived — computed at read from customers, leads, never stored',
    'unknown source: toString',
    'unknown metric: {"toString":1}',
    'invalid value: Infinity',
    'not an object',
  ]);
  // The slice holds just the point with 120, which is already stored: writing it again changes
  // neither the count of applied points nor the store.
  const again = upsertPoints(first.store, batch.slice(1, 2));
  expect(again).toMatchObject({ applied: 0, unchanged: 1, store: first.store });
});

describe('a file', () => {
  test('that is damaged in places keeps all the rest', () => {
    const sound = { date: '2026-08-01', value: 5, source: 'manual' };
    // Damage of several kinds at once: a month that does not exist, one listed twice, a derived
    // series, a series that is no array, a value that is no number, and two points for the same
    // day and source.
    const { store, dropped, reason } = parseStore(
      JSON.stringify({
        version: 2,
        pendingMonths: ['2026-08', '2026-13', '2026-07', '2026-08'],
        series: {
          profit: [sound],
          leads: 'x',
          revenue: [{ ...sound, value: 'x' }, sound, { ...sound, value: 7, more: 1 }],
        },
      }),
    );
    // Pending months come back sorted and without repeats, a missing snapshot date becomes null,
    // the later of two points for one day and source wins, and the unknown field `more` is gone.
    expect(store).toEqual({
      version: 2,
      lastSnapshotDate: null,
      pendingMonths: ['2026-07', '2026-08'],
      series: { revenue: [{ ...sound, value: 7 }] },
    });
    expect(dropped).toBe(2);
    expect(reason).toBe(
      'series "profit" ignored (unknown or derived metric); series "leads" ignored (not an array); 2 invalid point(s) dropped',
    );
    // Once written out again, the mended store reads back whole and reports nothing, so a damage
    // is told only once.
    expect(parseStore(serializeStore(store))).toEqual({ store, dropped: 0, reason: null });
  });

  // Null gives no reason, whereas a blank text does. Arrays need a check of their own, because
  // `typeof` calls them objects too. Of the JSON error only the start is compared, as the rest is
  // worded by the engine.
  test.each([
    [null, null],
    [' \n', 'empty file'],
    ['[]', 'root is not an object'],
    ['{"series":[]}', '"series" is not an object'],
    ['{"series', expect.stringMatching(/^invalid JSON: /)],
  ])('%j begins anew and says why', (text, reason) => {
    expect(parseStore(text)).toEqual({ store: emptyStore(), dropped: 0, reason });
  });
});

test('sources add up, but of two rates the more trusted one counts', () => {
  const store = storeOf(
    ['ai_costs', '2026-08-01', 300, 'anthropic'],
    ['ai_costs', '2026-08-01', 200, 'openai'],
    ['retention', '2026-08-01', 0.4, 'computed'],
    ['retention', '2026-08-01', 0.5, 'manual'],
  );
  // The manual 0.5 is taken as it is; the rates are neither added to 0.9 nor averaged to 0.45.
  expect(valuesOf(store, 'retention')).toEqual([['2026-08-01', 0.5]]);
  // Shows the sum through a derived figure: 300 and 200 of costs are taken from no revenue and no
  // expenses.
  expect(valuesOf(store, 'profit')).toEqual([['2026-08-01', -500]]);
});

describe('a source that says nothing', () => {
  // Sources fall silent on different days here, and the rows run over the end of July, so one
  // fixture shows both how long a figure lasts and where it stops.
  const week = storeOf(
    ['revenue', '2026-07-29', 199_000, 'stripe'],
    ['revenue', '2026-07-29', 47_000, 'gumroad'],
    ['expenses', '2026-07-29', 150_000, 'computed'],
    ['followers', '2026-07-29', 300, 'instagram'],
    ['followers', '2026-07-29', 50, 'tiktok'],
    ['revenue', '2026-07-30', 48_000, 'gumroad'],
    ['ai_costs', '2026-07-30', 20, 'orvane-local'],
    ['followers', '2026-07-30', 60, 'tiktok'],
    ['expenses', '2026-07-31', 150_000, 'computed'],
    ['ai_costs', '2026-07-31', 30, 'orvane-local'],
    ['expenses', '2026-08-01', 150_000, 'computed'],
    ['followers', '2026-08-01', 70, 'tiktok'],
    ['revenue', '2026-08-02', 1000, 'gumroad'],
    ['followers', '2026-08-06', 80, 'tiktok'],
  );

  test('counts with its last total, until the month ends', () => {
    // On 30 July stripe is silent and still counts with 199,000, next to gumroad's new 48,000. On
    // 2 August July's totals are over, so gumroad's 1,000 stands alone.
    expect(valuesOf(week, 'revenue')).toEqual([
      ['2026-07-29', 246_000],
      ['2026-07-30', 247_000],
      ['2026-08-02', 1000],
    ]);
    // On 30 July, 247,000 less 150,000 less 20 is 96,980. The local costs are amounts of a day and
    // add up, so 31 July takes off 20 + 30 and gives 96,950. 1 August has expenses but no revenue
    // yet and gets no point, instead of a sudden loss; on 2 August 1,000 less 150,000 counts.
    expect(valuesOf(week, 'profit')).toEqual([
      ['2026-07-29', 96_000],
      ['2026-07-30', 96_980],
      ['2026-07-31', 96_950],
      ['2026-08-02', -149_000],
    ]);
  });

  test('keeps its followers for seven days', () => {
    // Levels last across the end of a month: on 1 August instagram's 300 still joins tiktok's 70.
    // By 6 August that 300 is eight days old and drops out, which leaves 80.
    expect(valuesOf(week, 'followers').map(([, value]) => value)).toEqual([350, 360, 370, 80]);
  });

  test('adds no customer to the month', () => {
    const store = storeOf(
      ['leads', '2026-08-01', 10],
      ['customers', '2026-08-01', 2, 'stripe'],
      ['customers', '2026-08-02', 1, 'gumroad'],
    );
    // Stripe's 2 and gumroad's 1 make 3 customers for 10 leads. If stripe's 2 were carried into
    // the second day and added again, it would be 5, and the rate 0.5. The month gets a single
    // point, on the later day.
    expect(valuesOf(store, 'conversion')).toEqual([['2026-08-02', 0.3]]);
  });
});

test('who never sold anything sees what they spend, once they spend', () => {
  const store = storeOf(
    ['expenses', '2026-08-01', 0, 'computed'],
    ['expenses', '2026-08-02', 900, 'computed'],
    ['expenses', '2026-08-03', 0, 'computed'],
  );
  // With no revenue at all, a loss is still shown. The zero of 1 August comes before any spending
  // and gives no point; the zero of 3 August comes after it and does.
  expect(valuesOf(store, 'profit')).toEqual([
    ['2026-08-02', -900],
    ['2026-08-03', 0],
  ]);
});

test('customers are held against the leads of the whole month', () => {
  const store = storeOf(
    ['leads', '2026-07-02', 40],
    ['customers', '2026-07-30', 10],
    ['customers', '2026-08-05', 10],
  );
  // The leads came four weeks before the customers, so dividing day by day would find nothing: 10
  // of July's 40 make 0.25. August has customers but no leads, hence no point instead of a
  // division by zero.
  expect(valuesOf(store, 'conversion')).toEqual([['2026-07-30', 0.25]]);
});

test('a change is measured from the latest value, over gaps, and never from zero', () => {
  const store = storeOf(
    ['cash', '2026-06-01', 200],
    ['cash', '2026-07-20', 0],
    ['cash', '2026-08-01', 300],
    ['cash', '2026-09-01', 9],
  );
  const cash = summarize(store, '2026-08-31').find(({ metricId }) => metricId === 'cash');
  // The value of 1 September lies after `today` and is left out. Seven days before 1 August is 25
  // July, where the 0 of 20 July still holds: the change is 300, but a percentage of zero is null.
  // Thirty days before is 2 July, where the 200 of 1 June holds: 100 more, or 50, in percent and
  // not as a fraction.
  expect(cash).toEqual({
    metricId: 'cash',
    derived: false,
    latest: { date: '2026-08-01', value: 300 },
    delta7: 300,
    delta7Pct: null,
    delta30: 100,
    delta30Pct: 50,
  });
});

test('a month is not counted again with each refresh', () => {
  const store = storeOf(
    ['ai_costs', '2026-07-31', 900, 'anthropic'],
    ['ai_costs', '2026-08-01', 100, 'anthropic'],
    ['ai_costs', '2026-08-02', 150, 'anthropic'],
    ['ai_costs', '2026-08-01', 10, 'orvane-local'],
    ['ai_costs', '2026-08-03', 20, 'orvane-local'],
  );
  // Thirty-five days reach back to 28 July, so the 900 of 31 July is among the points and must
  // stay out of August's total.
  const { points } = readSeries(store, { today: '2026-08-31', days: 35, ids: ['ai_costs'] })
    .series[0]!;
  // Anthropic reports the month so far, so only its latest 150 counts, not 100 + 150. The local
  // costs belong to single days and add up to 30.
  expect(monthTotal(points, '2026-08')).toBe(180);
  expect(monthTotal(points, '2026-06')).toBe(0);
});

test('of a month that was under way, days bring what they added to its total', () => {
  const store = storeOf(
    ['ai_costs', '2026-07-20', 400, 'openai'],
    ['ai_costs', '2026-07-30', 900, 'openai'],
    ['ai_costs', '2026-07-30', 5, 'orvane-local'],
    ['ai_costs', '2026-08-09', 300, 'openai'],
    ['ai_costs', '2026-08-09', 7, 'orvane-local'],
  );
  // The window must reach back beyond 25 July: without the 400 of 20 July there would be nothing
  // to subtract from the later 900.
  const { points } = readSeries(store, { today: '2026-08-31', days: 60, ids: ['ai_costs'] })
    .series[0]!;
  // Openai's total rose from 400 to 900, which brings 500. August starts from nothing, so its 300
  // counts in full, and the local 5 and 7 are added as they are.
  expect(totalBetween(points, '2026-07-25', '2026-08-09')).toBe(500 + 5 + 300 + 7);
  // A total that is merely carried on past 9 August adds nothing to later days.
  expect(totalBetween(points, '2026-08-10', '2026-08-31')).toBe(0);
});

test('the notes of months are due once a day, this month with them', () => {
  const store = storeOf(['cash', '2026-07-01', 1]);
  // July is due because a point of it was written, August because it is the month of the day
  // given. With a snapshot already dated that day, neither is due.
  expect(dueMonths(store, '2026-08-02')).toEqual(['2026-07', '2026-08']);
  expect(dueMonths({ ...store, lastSnapshotDate: '2026-08-02' }, '2026-08-02')).toEqual([]);
});

test('a month reads as a note', () => {
  const store = storeOf(
    ['ai_costs', '2026-08-01', 300, 'anthropic'],
    ['ai_costs', '2026-08-01', 200, 'openai'],
  );
  const note = renderMonth('2026-08', monthSlice(store, '2026-08'), '2026-08-02');
  // Profit is listed though only costs were stored, since it is worked out from them, and it comes
  // first as in `METRIC_AGGREGATION`.
  expect(note).toContain('\nmetrics: [profit, ai_costs]\n---\n\n# Métriques · 2026-08\n');
  expect(note).toContain('## Profit (`profit`)\n\n_Métrique calculée — non stockée._\n\n| Date');
  // The day's sum stands beside what each source gave. The pattern is tied to the end of the text,
  // so this row must be the last line of the note.
  expect(note).toMatch(/\| 2026-08-01 \| 500 \| anthropic 300 · openai 200 \|\n$/);
  expect(renderMonth('2026-08', [], '2026-08-02')).toMatch(
    /\n\n_Aucune métrique renseignée sur ce mois\._\n$/,
  );
  // At most four decimals are kept, without trailing zeros. This hides the rounding error of 0.1 +
  // 0.2, and a tiny negative value must read as 0, not as -0.
  expect([12.5, 12, 1 / 3, 0.1 + 0.2, -0.00001].map(formatMetricValue)).toEqual([
    ...['12.5', '12', '0.3333', '0.3', '0'],
  ]);
});
