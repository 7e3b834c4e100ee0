// The figures as people look at them: one value a day, over a window, with what changed since.

import { type DayWindow, monthKeyOf, shiftDate, windowBounds } from './days.ts';
import {
  DERIVED_INPUTS,
  type DerivedMetricId,
  isDerivedMetricId,
  LASTING_FIGURES,
  METRIC_AGGREGATION,
  METRIC_IDS,
  type MetricId,
  type MetricSource,
  SOURCE_PRIORITY,
  type StorableMetricId,
} from './ids.ts';
import type { MetricsStore, StoredPoint } from './store.ts';

export interface DailyPoint {
  date: string;
  value: number;
  /** By name, with the last figures of sources that were silent. What is worked out has the one `computed`. */
  bySource: { source: MetricSource; value: number }[];
}

export interface MetricSeries {
  metricId: MetricId;
  derived: boolean;
  /** By day. */
  points: DailyPoint[];
}

export interface MetricSummary {
  metricId: MetricId;
  derived: boolean;
  /** Never of a day to come. */
  latest: { date: string; value: number } | null;
  /** Against the value of 7 or 30 days before `latest`; null when there is none. */
  delta7: number | null;
  delta7Pct: number | null;
  delta30: number | null;
  delta30Pct: number | null;
}

/** These store the month's total so far, anew each day. All others store what each day brought. */
const RUNNING_TOTALS: ReadonlySet<MetricSource> = new Set([
  'gumroad',
  'stripe',
  'anthropic',
  'openai',
  'computed',
]);

/** What a month's revenue, expenses or AI costs came to. */
export function monthTotal(points: readonly DailyPoint[], month: string): number {
  return monthTotalsBySource(points, month)
    .values()
    .reduce((sum, total) => sum + total, 0);
}

/** The same from one day to another, both included. */
export function totalBetween(points: readonly DailyPoint[], from: string, to: string): number {
  const before = points.filter(({ date }) => date < from);
  const until = points.filter(({ date }) => date <= to);
  const months = new Set(until.slice(before.length).map(({ date }) => monthKeyOf(date)));
  return [...months].reduce(
    (sum, month) => sum + monthTotal(until, month) - monthTotal(before, month),
    0,
  );
}

export function monthTotalsBySource(
  points: readonly DailyPoint[],
  month: string,
): Map<MetricSource, number> {
  const totals = new Map<MetricSource, number>();
  for (const { date, bySource } of points) {
    if (monthKeyOf(date) !== month) continue;
    for (const { source, value } of bySource) {
      const before = RUNNING_TOTALS.has(source) ? 0 : (totals.get(source) ?? 0);
      totals.set(source, before + value);
    }
  }
  return totals;
}

/** In the order of the figures, whatever the order of `ids`; none means all. */
export function readSeries(
  store: MetricsStore,
  { today, days, ids = [] }: { today: string; days?: unknown; ids?: readonly MetricId[] },
): { window: DayWindow; series: MetricSeries[] } {
  const window = windowBounds(today, days);
  const series = METRIC_IDS.filter((id) => ids.length === 0 || ids.includes(id)).map((id) =>
    seriesOf(store, id, ({ date }) => window.from <= date && date <= window.to),
  );
  return { window, series };
}

/** The figures that have something to say of a month. */
export function monthSlice(store: MetricsStore, month: string): MetricSeries[] {
  return METRIC_IDS.map((id) =>
    seriesOf(store, id, ({ date }) => monthKeyOf(date) === month),
  ).filter(({ points }) => points.length > 0);
}

export function summarize(store: MetricsStore, today: string): MetricSummary[] {
  return METRIC_IDS.map((id) => {
    const { points, ...figure } = seriesOf(store, id, ({ date }) => date <= today);
    const latest = points.at(-1);
    const [week, month] = [7, 30].map((days) => changeOver(days, points));
    return {
      ...figure,
      latest: latest ? { date: latest.date, value: latest.value } : null,
      delta7: week!.delta,
      delta7Pct: week!.percent,
      delta30: month!.delta,
      delta30Pct: month!.percent,
    };
  });
}

/** Connectors rest at times: the last value before the gap counts. */
function changeOver(days: number, points: readonly DailyPoint[]) {
  const latest = points.at(-1);
  const since = latest && shiftDate(latest.date, -days);
  const base = since && points.findLast(({ date }) => date <= since);
  if (!base) return { delta: null, percent: null };
  const delta = latest.value - base.value;
  return { delta, percent: base.value === 0 ? null : (100 * delta) / Math.abs(base.value) };
}

/** What is worked out looks at all days first: a month's conversion needs the whole month. */
function seriesOf(
  store: MetricsStore,
  id: MetricId,
  isWanted: (point: DailyPoint) => boolean,
): MetricSeries {
  const derived = isDerivedMetricId(id);
  const points = derived ? DERIVE[id](store) : dailyPoints(store, id);
  return { metricId: id, derived, points: points.filter(isWanted) };
}

function dailyPoints(store: MetricsStore, id: StorableMetricId): DailyPoint[] {
  const last = new Map<MetricSource, StoredPoint>();
  return [...Map.groupBy(store.series[id] ?? [], ({ date }) => date)].map(([date, told]) => {
    for (const point of told) last.set(point.source, point);
    const points = [...last.values()]
      .filter((point) => countsOn(date, point, id))
      .sort((a, b) => (a.source < b.source ? -1 : 1));
    return {
      date,
      value: METRIC_AGGREGATION[id] === 'sum' ? sumOf(points) : mostTrusted(points),
      bySource: points.map(({ source, value }) => ({ source, value })),
    };
  });
}

/** A service that cannot be reached has not lost its customers. */
function countsOn(day: string, { date, source }: StoredPoint, id: StorableMetricId): boolean {
  if (date === day) return true;
  const lasting = LASTING_FIGURES[id];
  if (lasting === 'week') return date >= shiftDate(day, -7);
  return lasting === 'month' && RUNNING_TOTALS.has(source) && monthKeyOf(date) === monthKeyOf(day);
}

const DERIVE: Readonly<Record<DerivedMetricId, (store: MetricsStore) => DailyPoint[]>> = {
  /**
   * Of the month up to each day. Who sells has none before a shop has told of that month, and who does not
   * has none before they spend something: neither is a profit of zero.
   */
  profit(store) {
    const inputs = DERIVED_INPUTS.profit.map((id) => dailyPoints(store, id));
    const [revenue, expenses, aiCosts] = inputs.map((points) =>
      Map.groupBy(points, ({ date }) => monthKeyOf(date)),
    );
    const firstSale = store.series.revenue?.[0]?.date;
    const days = new Set(inputs.flat().map(({ date }) => date));
    let hasSpent = false;
    return [...days].sort().flatMap((day) => {
      const month = monthKeyOf(day);
      const until = (points?: Map<string, DailyPoint[]>) =>
        (points?.get(month) ?? []).filter(({ date }) => date <= day);
      const sold = until(revenue);
      const spent = monthTotal(until(expenses), month) + monthTotal(until(aiCosts), month);
      hasSpent ||= spent !== 0;
      const sells = firstSale !== undefined && firstSale <= day;
      if (sells ? sold.length === 0 : !hasSpent) return [];
      return [computedPoint(day, monthTotal(sold, month) - spent)];
    });
  },

  /** By month, on its last day that is known: who asks on the 3rd may buy on the 19th. */
  conversion(store) {
    const [customers = [], leads = []] = [store.series.customers, store.series.leads];
    const months = Map.groupBy([...customers, ...leads], ({ date }) => monthKeyOf(date));
    return [...months]
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .flatMap(([month, points]) => {
        const inMonth = (all: StoredPoint[]) =>
          sumOf(all.filter(({ date }) => monthKeyOf(date) === month));
        const asked = inMonth(leads);
        if (asked === 0) return [];
        const day = points.map(({ date }) => date).sort();
        return [computedPoint(day.at(-1)!, inMonth(customers) / asked)];
      });
  },
};

function computedPoint(date: string, value: number): DailyPoint {
  return { date, value, bySource: [{ source: 'computed', value }] };
}

function sumOf(points: readonly { value: number }[]): number {
  return points.reduce((sum, { value }) => sum + value, 0);
}

function mostTrusted(points: readonly StoredPoint[]): number {
  const rank = ({ source }: StoredPoint) => SOURCE_PRIORITY.indexOf(source);
  return points.reduce((best, point) => (rank(point) < rank(best) ? point : best)).value;
}
