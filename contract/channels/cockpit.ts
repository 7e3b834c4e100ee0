// The channels over business figures, the notes on one's day and one's aims, and the services that people
// connect.

import type { DashboardSection } from '#features/cockpit/common/dashboard-note.ts';
import type { DayWindow } from '#features/cockpit/common/metrics/days.ts';
import type { MetricPoint } from '#features/cockpit/common/metrics/ids.ts';
import type { MetricSeries, MetricSummary } from '#features/cockpit/common/metrics/read.ts';
import type { RejectedPoint } from '#features/cockpit/common/metrics/store.ts';
import type {
  ObjectiveItem,
  ObjectivesFormat,
  ObjectivesSectionId,
} from '#features/cockpit/common/objectives-file.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';

type Refused = { ok: false; reason: string };

export interface CockpitChannels {
  /** The last 30 days of all figures, unless told otherwise. */
  'metrics:read': (options?: {
    days?: number;
    ids?: readonly string[];
  }) => { ok: true; window: DayWindow; series: MetricSeries[] } | Refused;
  'metrics:summary': () => { ok: true; today: string; metrics: MetricSummary[] } | Refused;
  /** A point replaces the one of its day and source. */
  'metrics:upsert': (points: readonly MetricPoint[]) => MetricsWritten | Refused;

  /** Of today, unless told otherwise. */
  'dashboard:read': (options?: { date?: string }) => {
    date: string;
    sections: DashboardSection[];
    error?: string;
  };
  'dashboard:write': (
    options: { id: string; content: string; date?: string },
    context: WriteContext,
  ) => { ok: true; date: string; path: string } | Refused;

  'objectives:read': () => ObjectivesRead | Refused;
  /** Only a file of today's form, or none yet, is changed. */
  'objectives:write': (
    options: { section: string; content: string },
    context: WriteContext,
  ) => { ok: true; path: string } | Refused;
  /** Brings a file of the earlier form into today's. */
  'objectives:convert': (context: WriteContext) => { ok: true; path: string } | Refused;
}

export interface ObjectivesRead {
  ok: true;
  format: ObjectivesFormat;
  writable: boolean;
  title: string | null;
  sections: { id: ObjectivesSectionId; content: string; items: ObjectiveItem[] }[];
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
