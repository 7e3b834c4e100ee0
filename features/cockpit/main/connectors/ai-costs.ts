// What the user's organisation pays the makers of models, whichever program asked them.

import { utcDateIso } from '#base/common/local-date.ts';
import { listOf, recordOf, textOf } from '#base/common/records.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { AiCostsRefreshed } from '#contract/channels/cockpit.ts';
import { monthKeyOf } from '../../common/metrics/days.ts';
import type { Clock, UpsertMetrics } from '../metrics.ts';
import { sumNumbers } from './figures.ts';
import { type Services, soundBody, timedFetch } from './services.ts';

const MAX_PAGES = 3;
const DAILY = { bucket_width: '1d', limit: '31' }; // a month in one answer

interface CostReport {
  provider: 'anthropic' | 'openai';
  keyName: 'anthropicAdminKey' | 'openaiKey';
  path: string;
  headers(key: string): Record<string, string>;
  period(monthStart: string, now: number): Record<string, string>;
  /** In dollars. */
  amountOf(result: unknown): unknown;
}

const REPORTS: readonly CostReport[] = [
  {
    provider: 'anthropic',
    keyName: 'anthropicAdminKey',
    path: 'v1/organizations/cost_report',
    headers: (key) => ({ 'x-api-key': key, 'anthropic-version': '2023-06-01' }),
    period: (monthStart) => ({ starting_at: monthStart }),
    amountOf: (result) => Number.parseFloat(textOf(recordOf(result).amount)),
  },
  {
    provider: 'openai',
    keyName: 'openaiKey',
    path: 'v1/organization/costs',
    headers: (key) => ({ authorization: `Bearer ${key}` }),
    period: (monthStart, now) => ({
      start_time: String(Date.parse(monthStart) / 1000),
      end_time: String(Math.floor(now / 1000)),
    }),
    amountOf: (result) => recordOf(recordOf(result).amount).value,
  },
];

export function createAiCostReader(services: Services, upsert: UpsertMetrics, now: Clock) {
  return async function refreshAiCostAdapters(): Promise<AiCostsRefreshed> {
    const { aiCosts } = (await loadSettings()).connectors;
    if (aiCosts.enabled !== true) return { ok: false, upserted: [], reason: 'disabled' };
    const date = utcDateIso(now());
    const upserted: { provider: CostReport['provider']; costUsd: number }[] = [];
    for (const report of REPORTS) {
      const key = aiCosts[report.keyName];
      const costUsd = key ? await readMonthCost(report, key) : null;
      if (costUsd !== null) upserted.push({ provider: report.provider, costUsd });
    }
    if (upserted.length === 0) return { ok: true, upserted };
    const written = await upsert(
      upserted.map(({ provider, costUsd }) => ({
        metricId: 'ai_costs',
        date,
        value: Math.round(costUsd * 100),
        source: provider,
      })),
    );
    return written.ok
      ? { ok: true, upserted }
      : { ok: false, upserted: [], reason: written.reason };
  };

  /** Null when nothing can be said; what a later page would add is left out. */
  async function readMonthCost(report: CostReport, key: string): Promise<number | null> {
    const monthStart = `${monthKeyOf(utcDateIso(now()))}-01T00:00:00Z`;
    let total: number | null = null;
    let page = '';
    for (let count = 0; count < MAX_PAGES; count++) {
      const period = report.period(monthStart, now());
      const query = new URLSearchParams({ ...period, ...DAILY, ...(page && { page }) });
      const url = `${services[report.provider]}/${report.path}?${query}`;
      const body = soundBody(await timedFetch(url, { headers: report.headers(key) }));
      if (!body) break;
      const results = listOf(body.data).flatMap((bucket) => listOf(recordOf(bucket).results));
      total = (total ?? 0) + sumNumbers(results.map(report.amountOf));
      page = textOf(body.next_page);
      if (body.has_more !== true || page === '') break;
    }
    return total;
  }
}
