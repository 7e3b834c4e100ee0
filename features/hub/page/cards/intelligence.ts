// The shape of the universe, as it was read last.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { archetypeDisplayName, lastScores } from '../archetype.ts';
import { renderRadar } from '../charts.ts';
import { createWidget } from './kit/create-widget.ts';
import { emptyState, statsViewButton, subLine } from './kit/markup.ts';

const DOMAIN_LENGTH = 44;

export const createIntelligenceCard = createWidget({
  read: lastScores,
  draw(scores) {
    if (!scores) return emptyState(translate('dashgrid.w.intelligence.none'), statsViewButton());
    const { axes, domain } = scores;
    return `
      <b class="dash-w-lead">${escapeHtml(archetypeDisplayName(axes))}</b>
      ${domain ? subLine(translate('dash.intel.qualifier', { domain: clipText(domain, DOMAIN_LENGTH) })) : ''}
      <div class="dash-w-radar"></div>
      ${statsViewButton()}`;
  },
  finish(body, scores) {
    const place = body.querySelector<HTMLElement>('.dash-w-radar');
    if (!place || !scores) return;
    const points = scores.axes.map(({ key, value }) => ({
      label: translate(`dash.intel.axis.${key}`),
      value,
    }));
    renderRadar(place, points, { size: 210 });
  },
});
