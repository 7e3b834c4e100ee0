// What the user's figures, priorities and notes say together.

import './business.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { localDateIso } from '#base/common/local-date.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import type { BusinessAlert } from '../../../common/business/alerts.ts';
import type { BusinessInsight } from '../../../common/business/report.ts';
import { createWidget } from '../kit/create-widget.ts';
import { sourceTitleOfPath } from '../kit/formats.ts';
import { ctaButton, emptyState, subLine } from '../kit/markup.ts';
import { formatEuroCents } from './figures.ts';
import { loadSignals } from './signals-service.ts';

/** Another report is wanted; its model is asked once, however often that is said. */
let wish: 'said' | 'heard' | undefined;

export const createSignalsCard = createWidget({
  async read({ host }) {
    const anew = wish === 'said';
    if (anew) wish = 'heard';
    try {
      return await loadSignals(host, localDateIso(new Date()), anew);
    } finally {
      if (anew) wish = undefined;
    }
  },
  draw({ hasFigures, alerts, report, isGenerating }) {
    const say = (key: string) => translate(`dashgrid.w.bizIntelligence.${key}`);
    if (!hasFigures && alerts.length === 0) return emptyState(say('noMetrics'));
    const rows = [
      ...alerts.map(
        (alert) =>
          `<li data-rule="${alert.rule}">${iconHtml('warn')}<span>${escapeHtml(report?.alertTexts[alert.rule] ?? alertText(alert))}</span></li>`,
      ),
      ...(report?.insights ?? []).map(insightHtml),
      ...(report?.opportunities ?? []).map(
        ({ text }) => `<li>${iconHtml('lightbulb')}<span>${escapeHtml(text)}</span></li>`,
      ),
    ];
    const missing = report
      ? report.insights.length === 0 && 'noInsights'
      : isGenerating
        ? 'generating'
        : 'llmOff';
    return `
      <ul class="dash-signals">${rows.join('')}</ul>
      ${missing ? subLine(say(missing)) : ''}
      ${isGenerating ? '' : ctaButton(say('regen'), 'regen')}`;
  },
  act(action, { report }, card) {
    if (action === 'regen') {
      if (wish) return;
      wish = 'said';
      void card.refresh();
      return;
    }
    const path = report?.insights[Number(action.slice('open:'.length))]?.notePath;
    if (path) card.host.openNote(path);
  },
});

function insightHtml({ text, metricId, notePath }: BusinessInsight, i: number): string {
  const anchor = notePath
    ? `<button type="button" class="btn-ghost btn-sm" data-act="open:${i}">${escapeHtml(sourceTitleOfPath(notePath))}</button>`
    : subLine(translate(`dashgrid.metric.${metricId}`));
  return `<li>${iconHtml('files')}<span>${escapeHtml(text)}</span>${anchor}</li>`;
}

function alertText({ rule, data }: BusinessAlert): string {
  const euros = (name: string) => formatEuroCents(Number(data[name] ?? 0));
  const texts = {
    'cash-runway': () => [
      'alertCashRunway',
      {
        cash: euros('cashCents'),
        monthly: euros('monthlyExpensesCents'),
        months: Number(data.runwayMonths ?? 0).toLocaleString(currentLocale()),
      },
    ],
    'mrr-decline': () => [
      'alertMrrDecline',
      { w2: euros('mrrW2Cents'), w1: euros('mrrW1Cents'), w0: euros('mrrW0Cents') },
    ],
    'ai-costs-share': () => ['alertAiCosts', { pct: `${data.sharePct ?? 0}%` }],
    'stale-objective': () => ['alertStaleObjective', { objective: String(data.objective ?? '') }],
  } as const satisfies Record<
    BusinessAlert['rule'],
    () => readonly [string, Record<string, string>]
  >;
  const [key, values] = texts[rule]();
  return translate(`dashgrid.w.bizIntelligence.${key}`, values);
}
