// The channels over business figures, the notes on one's day and one's aims, and the services that people
// connect.

import type { DayWindow } from '#features/cockpit/common/metrics/days.ts';
import type { MetricPoint } from '#features/cockpit/common/metrics/ids.ts';
import type { MetricSeries, MetricSummary } from '#features/cockpit/common/metrics/read.ts';
import type { RejectedPoint } from '#features/cockpit/common/metrics/store.ts';

type Unread = { ok: false; reason: string };

export interface CockpitChannels {
  /** The last 30 days of all figures, unless told otherwise. */
  'metrics:read': (options?: {
    days?: number;
    ids?: readonly string[];
  }) => { ok: true; window: DayWindow; series: MetricSeries[] } | Unread;
  'metrics:summary': () => { ok: true; today: string; metrics: MetricSummary[] } | Unread;
  /** A point replaces the one of its day and source. */
  'metrics:upsert': (points: readonly MetricPoint[]) => MetricsWritten | Unread;
}

export interface MetricsWritten {
  ok: true;
  applied: number;
  unchanged: number;
  rejected: RejectedPoint[];
  /** Notes of months that were written along: once a day. */
  snapshot: { written: string[]; failed: { month: string; reason: string }[] };
}

export interface CockpitEvents {
  'metrics:changed': { applied: number };
}
