// What comes in every month, and how the user's money stands.

import { translate } from '#base/page/i18n.ts';
import { renderSparkline } from '../../charts.ts';
import { createWidget } from '../kit/create-widget.ts';
import { ctaButton, statTile } from '../kit/markup.ts';
import {
  datedLabel,
  deltaOf,
  formatEuroCents,
  noFigures,
  readSeries,
  readSummaries,
} from './figures.ts';
import { figureTiles } from './tiles.ts';

const IDS = ['mrr', 'revenue', 'profit', 'cash'];

export const createFinanceCard = createWidget({
  async read() {
    const [summaries, series] = await Promise.all([readSummaries(), readSeries(90, ['mrr'])]);
    return {
      figures: summaries && IDS.map((id) => summaries.find(({ metricId }) => metricId === id)),
      trend: series?.[0]?.points.map(({ value }) => value) ?? [],
    };
  },
  draw({ figures, trend }, { host }) {
    const say = (key: string) => translate(`dashgrid.w.bizFinance.${key}`);
    if (!figures) return noFigures('bizFinance');
    if (!figures.some((figure) => figure?.latest)) {
      return noFigures('bizFinance', ctaButton(say('connect'), 'open-settings', host.openSettings));
    }
    const [mrr, revenue, profit, cash] = figures;
    const delta = mrr && deltaOf(mrr, formatEuroCents);
    return `
      ${statTile(mrr?.latest ? formatEuroCents(mrr.latest.value) : '—', datedLabel(say('mrr'), mrr?.latest), delta ? { delta: { ...delta, compare: say('vs30d') } } : {})}
      ${figureTiles([
        [say('revenue'), revenue, formatEuroCents],
        [say('profit'), profit, formatEuroCents],
        [say('cash'), cash, formatEuroCents],
      ])}
      ${trend.length > 1 ? '<div class="dash-w-kpi-spark"></div>' : ''}`;
  },
  finish(body, { trend }) {
    const place = body.querySelector<HTMLElement>('.dash-w-kpi-spark');
    if (place) renderSparkline(place, trend, { height: 48, color: 'emerald' });
  },
  act: (_action, _data, { host }) => host.openSettings('connectors'),
});
