// What a service told, as figures to keep.

import { isNumber } from '#base/common/records.ts';
import type { MetricPoint, MetricSource, StorableMetricId } from '../../common/metrics/ids.ts';

/** What could not be read gets no point: the last one that was stays. */
export function pointsOf(
  figures: { readonly [Id in StorableMetricId]?: number | null },
  date: string,
  source: MetricSource,
): MetricPoint[] {
  return (Object.entries(figures) as [StorableMetricId, number | null][]).flatMap(
    ([metricId, value]) => (value === null ? [] : [{ metricId, date, value, source }]),
  );
}

/** What is no number counts for nothing. */
export function sumNumbers(values: readonly unknown[]): number {
  return values.filter(isNumber).reduce((sum, value) => sum + value, 0);
}

export function inDollars(cents: number | null): number | null {
  return cents === null ? null : cents / 100;
}
