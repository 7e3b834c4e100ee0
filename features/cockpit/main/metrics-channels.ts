// The business figures for pages, and for the meter of what models cost.

import { utcDateIso } from '#base/common/local-date.ts';
import { listOf, recordOf } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToAll } from '#base/main/ipc/main-window.ts';
import type { DailyCosts } from '#features/models/main/metering.ts';
import { isMetricId } from '../common/metrics/ids.ts';
import { readSeries, summarize } from '../common/metrics/read.ts';
import { type Clock, createMetrics, failureReason, type Metrics } from './metrics.ts';

export function registerMetricsHandlers(vaultRoot: string, now: Clock = Date.now): Metrics {
  const metrics = createMetrics({
    vaultRoot,
    now,
    onApplied: (applied) => pushToAll('metrics:changed', { applied }),
  });
  handleTyped('metrics:upsert', (_event, points) => metrics.upsert(points));
  handleTyped('metrics:summary', async () => {
    try {
      const today = utcDateIso(now());
      return { ok: true, today, metrics: summarize(await metrics.read(), today) };
    } catch (error) {
      return failureReason(error);
    }
  });
  handleTyped('metrics:read', async (_event, options) => {
    const { days, ids } = recordOf(options);
    const known = listOf(ids).filter(isMetricId);
    const unknown = listOf(ids).filter((id) => !isMetricId(id));
    if (known.length === 0 && unknown.length > 0) {
      return { ok: false, reason: `unknown metric(s): ${unknown.join(', ')}` };
    }
    try {
      const store = await metrics.read();
      return { ok: true, ...readSeries(store, { today: utcDateIso(now()), days, ids: known }) };
    } catch (error) {
      return failureReason(error);
    }
  });
  return metrics;
}

/** What calls with personal keys cost, as one figure a day. */
export function dailyCosts({ read, upsert }: Metrics): DailyCosts {
  const [metricId, source] = ['ai_costs', 'orvane-local'] as const;
  return {
    async read(day) {
      const { series } = await read();
      const stored = series[metricId]?.find(
        (point) => point.date === day && point.source === source,
      );
      return stored?.value ?? 0;
    },
    write: (date, value) => upsert([{ metricId, date, value, source }]),
  };
}
