// What calls to models cost this month.

import { localDateIso } from '#base/common/local-date.ts';
import { translate } from '#base/page/i18n.ts';
import { monthTotalsBySource } from '#features/cockpit/common/metrics/read.ts';
import { createWidget } from '../kit/create-widget.ts';
import { chipRow, statTile, subLine } from '../kit/markup.ts';
import { formatEuroCents, formatRatio, noFigures, readSeries } from './figures.ts';

const DAYS = 35;
const PROVIDERS = ['anthropic', 'openai'] as const;

export const createAiCostsCard = createWidget({
  async read() {
    const series = await readSeries(DAYS, ['ai_costs', 'revenue']);
    const month = localDateIso(new Date()).slice(0, 7);
    const totals = (id: string) => {
      const points = series?.find(({ metricId }) => metricId === id)?.points ?? [];
      return monthTotalsBySource(points, month);
    };
    const costs = totals('ai_costs');
    const sum = (all: typeof costs) => all.values().reduce((total, value) => total + value, 0);
    return {
      costs: sum(costs),
      byProvider: PROVIDERS.map((provider) => costs.get(provider) ?? 0),
      revenue: sum(totals('revenue')),
    };
  },
  draw({ costs, byProvider, revenue }) {
    if (costs === 0) return noFigures('bizAiCosts');
    const say = (key: string, share?: number) =>
      translate(
        `dashgrid.w.bizAiCosts.${key}`,
        share === undefined ? {} : { pct: formatRatio(share) },
      );
    const chips = PROVIDERS.map((provider, i) => {
      return { label: say(`${provider}Share`, byProvider[i]! / costs), muted: byProvider[i] === 0 };
    });
    return `
      ${statTile(formatEuroCents(costs), say('total'))}
      ${chipRow(chips)}
      ${subLine(revenue > 0 ? say('ofRevenue', costs / revenue) : say('noRevenue'))}`;
  },
});
