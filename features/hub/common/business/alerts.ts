// What the user's figures and priorities warn of: fixed rules, which no model can add to or soften.

import { utcDateIso } from '#base/common/local-date.ts';
import { withoutAccents } from '#base/common/prose/letters.ts';
import { DERIVED_INPUTS } from '#features/cockpit/common/metrics/ids.ts';
import { type DailyPoint, totalBetween } from '#features/cockpit/common/metrics/read.ts';

export type AlertRule = 'cash-runway' | 'mrr-decline' | 'ai-costs-share' | 'stale-objective';

/** Amounts are in cents. */
export interface BusinessAlert {
  rule: AlertRule;
  data: Record<string, number | string>;
}

export interface AlertFacts {
  /** Of the last two months, so that totals can be told apart from days. */
  series: readonly { metricId: string; points: readonly DailyPoint[] }[];
  monthObjectives: readonly { text: string; done: boolean }[];
  recentNotePaths: readonly string[];
  /** "2026-03-05". */
  today: string;
}

const WINDOW_DAYS = 30;
const RUNWAY_MONTHS = 3;
const AI_SHARE = 0.3;
const OBJECTIVE_LENGTH = 140;
const SHORTEST_KEYWORD = 4;
const STOP_WORDS = new Set(
  'avec dans pour plus faire cette tous toutes sans sous with that this from have more make them then over para esta este todos todas hacer sobre entre donde'.split(
    ' ',
  ),
);

export function evaluateBusinessAlerts(facts: AlertFacts): BusinessAlert[] {
  const { series, today } = facts;
  const pointsOf = (id: string) => series.find(({ metricId }) => metricId === id)?.points ?? [];
  const total = (id: string) => recentTotal(series, id, today);
  const lastOf = (id: string, from: string, to: string) =>
    pointsOf(id)
      .filter(({ date }) => date >= from && date <= to)
      .reduce<DailyPoint | undefined>(
        (last, one) => (last && last.date > one.date ? last : one),
        undefined,
      )?.value;
  const alerts: BusinessAlert[] = [];
  const tenth = (value: number) => Math.round(value * 10) / 10;

  const [cash, expenses] = [lastOf('cash', '', today), total('expenses')];
  if (cash !== undefined && expenses > 0 && cash < RUNWAY_MONTHS * expenses) {
    const runwayMonths = tenth(cash / expenses);
    const data = { cashCents: cash, monthlyExpensesCents: expenses, runwayMonths };
    alerts.push({ rule: 'cash-runway', data });
  }

  const [now, last, before] = [0, 1, 2].map((weeks) =>
    lastOf('mrr', dayBefore(today, 7 * weeks + 6), dayBefore(today, 7 * weeks)),
  );
  if (
    now !== undefined &&
    last !== undefined &&
    before !== undefined &&
    now < last &&
    last < before
  ) {
    const data = { mrrW0Cents: now, mrrW1Cents: last, mrrW2Cents: before };
    alerts.push({ rule: 'mrr-decline', data });
  }

  const [costs, revenue] = [total('ai_costs'), total('revenue')];
  if (revenue > 0 && costs / revenue > AI_SHARE) {
    const data = {
      aiCostsCents: costs,
      revenueCents: revenue,
      sharePct: tenth((costs / revenue) * 100),
    };
    alerts.push({ rule: 'ai-costs-share', data });
  }
  return [...alerts, ...staleObjectives(facts)];
}

/** What a figure came to in the last 30 days. Fixed expenses count once, also where a month ends in between. */
export function recentTotal(series: AlertFacts['series'], id: string, today: string): number {
  if (id === 'profit') {
    const [revenue, ...costs] = DERIVED_INPUTS.profit.map((one) => recentTotal(series, one, today));
    return costs.reduce((profit, cost) => profit - cost, revenue!);
  }
  const from = dayBefore(today, WINDOW_DAYS - 1);
  const points = series.find(({ metricId }) => metricId === id)?.points ?? [];
  if (id !== 'expenses') return totalBetween(points, from, today);
  const told = points
    .filter(({ date }) => date >= from && date <= today)
    .flatMap(({ bySource }) => bySource);
  const fixed = told.findLast(({ source }) => source === 'computed')?.value ?? 0;
  return told.reduce((sum, { source, value }) => sum + (source === 'computed' ? 0 : value), fixed);
}

function staleObjectives({ monthObjectives, recentNotePaths }: AlertFacts): BusinessAlert[] {
  const paths = recentNotePaths.map(wordsOf);
  return monthObjectives.flatMap(({ text, done }): BusinessAlert[] => {
    if (done) return [];
    const keywords = wordsOf(text)
      .split(' ')
      .filter((word) => word.length >= SHORTEST_KEYWORD && !STOP_WORDS.has(word));
    const isStale =
      keywords.length > 0 && !paths.some((path) => keywords.some((word) => path.includes(word)));
    return isStale
      ? [{ rule: 'stale-objective', data: { objective: text.slice(0, OBJECTIVE_LENGTH) } }]
      : [];
  });
}

function wordsOf(text: string): string {
  return withoutAccents(text.toLowerCase())
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();
}

export function dayBefore(day: string, days: number): string {
  return utcDateIso(Date.parse(day) - days * 86_400_000);
}
