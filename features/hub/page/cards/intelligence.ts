// The shape of the universe, as it was read last.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { isNumber, isRecord, listOf, recordOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { archetypeDisplayName } from '../archetype.ts';
import { renderRadar } from '../charts.ts';
import { createWidget } from './kit/create-widget.ts';
import { emptyState, statsViewButton, subLine } from './kit/markup.ts';

const DOMAIN_LENGTH = 44;

export const createIntelligenceCard = createWidget({
  read() {
    const last = recordOf(listOf(readStoredJson<unknown>('INTELLIGENCE_RADAR_LOG', [])).at(-1));
    const { archetypeTitle, axes, domain } = last;
    const values = listOf(axes).flatMap((axis) =>
      isRecord(axis) && isNumber(axis.value) ? [{ key: String(axis.key), value: axis.value }] : [],
    );
    if (!archetypeTitle || values.length === 0) return { axes: null };
    return { axes: values, domain: typeof domain === 'string' ? domain : '' };
  },
  draw({ axes, domain = '' }) {
    if (!axes) return emptyState(translate('dashgrid.w.intelligence.none'), statsViewButton());
    return `
      <b class="dash-w-lead">${escapeHtml(archetypeDisplayName(axes))}</b>
      ${domain ? subLine(translate('dash.intel.qualifier', { domain: clipText(domain, DOMAIN_LENGTH) })) : ''}
      <div class="dash-w-radar"></div>
      ${statsViewButton()}`;
  },
  finish(body, { axes }) {
    const place = body.querySelector<HTMLElement>('.dash-w-radar');
    if (!place || !axes) return;
    const points = axes.map(({ key, value }) => ({
      label: translate(`dash.intel.axis.${key}`),
      value,
    }));
    renderRadar(place, points, { size: 210 });
  },
});
