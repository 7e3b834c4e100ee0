// Asks for the user's figures, and writes amounts and changes.

import { utcDateIso } from '#base/common/local-date.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { isNotBuilt } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { MetricId } from '#features/cockpit/common/metrics/ids.ts';
import type { MetricSeries, MetricSummary } from '#features/cockpit/common/metrics/read.ts';
import { emptyState, type StatDelta } from '../kit/markup.ts';

/** Null where there are none to be had. */
export async function readSummaries(): Promise<readonly MetricSummary[] | null> {
  const answer = await answerOf(getOrvane()?.metrics?.summary?.());
  return answer?.metrics ?? null;
}

export async function readSeries(
  days: number,
  ids?: readonly MetricId[],
): Promise<readonly MetricSeries[] | null> {
  const answer = await answerOf(getOrvane()?.metrics?.read?.({ days, ...(ids && { ids }) }));
  return answer?.series ?? null;
}

/** Null for a refusal, and where nobody answers yet. */
export async function answerOf<Answer extends { ok: boolean }>(
  asked: Promise<Answer> | undefined,
): Promise<Extract<Answer, { ok: true }> | null> {
  try {
    const answer = await asked;
    return answer?.ok ? (answer as Extract<Answer, { ok: true }>) : null;
  } catch (error) {
    if (isNotBuilt(error)) return null;
    throw error;
  }
}

export type WriteNumber = (value: number, options?: Intl.NumberFormatOptions) => string;

export const formatEuroCents: WriteNumber = (cents, options) =>
  (cents / 100).toLocaleString(currentLocale(), {
    style: 'currency',
    currency: 'EUR',
    maximumFractionDigits: cents % 100 === 0 ? 0 : 2,
    ...options,
  });

export const formatCount: WriteNumber = (value, options) =>
  Math.round(value).toLocaleString(currentLocale(), options);

export const formatRatio: WriteNumber = (ratio, options) =>
  ratio.toLocaleString(currentLocale(), { style: 'percent', maximumFractionDigits: 1, ...options });

const SIGNED = { signDisplay: 'exceptZero' } as const;

/** With the day that the figure is of, unless that is today. */
export function datedLabel(label: string, latest: MetricSummary['latest'] | undefined): string {
  const today = utcDateIso();
  if (!latest || latest.date === today) return label;
  const day = new Date(latest.date).toLocaleDateString(currentLocale(), {
    day: 'numeric',
    month: 'short',
    ...(latest.date.slice(0, 4) !== today.slice(0, 4) && { year: 'numeric' }),
    timeZone: 'UTC',
  });
  return `${label} · ${day}`;
}

/** How a figure changed, in percent where that can be said. */
export function deltaOf(
  { latest, delta30, delta30Pct }: MetricSummary,
  write: WriteNumber,
): StatDelta | undefined {
  const change = delta30Pct ?? delta30;
  if (!latest || change === null) return undefined;
  const text = delta30Pct === null ? write(change, SIGNED) : formatRatio(delta30Pct / 100, SIGNED);
  return { text, tone: change > 0 ? 'up' : change < 0 ? 'down' : 'flat' };
}

/** Nothing yet; and where figures could come from, the way there. */
export function noFigures(card: string, more = ''): string {
  return emptyState(translate(`dashgrid.w.${card}.empty`), more);
}
