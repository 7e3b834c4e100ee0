// What the assistant knows of its user, domain by domain.

import { escapeHtml } from '#base/common/escape-html.ts';
import { clipText } from '#base/common/prose/cuts.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { domainTitle } from '#features/memory/common/domains.ts';
import { createWidget } from './kit/create-widget.ts';
import { relativeDayLabel } from './kit/formats.ts';
import { chipRow, emptyState, statTile, subLine, unavailableState } from './kit/markup.ts';

const QUOTE_LENGTH = 120;

export const createDomainsCard = createWidget({
  async read() {
    const read = getOrvane()?.domain?.read;
    if (!read) return { domains: null };
    const domains = (await read()).map(({ domain, content, meta }) => ({
      slug: domain,
      lastLine: lastBulletLine(content),
      isFilled: content.trim() !== '',
      at: meta.lastPassAt || 0,
      confidence: meta.confidence || 0,
    }));
    return { domains };
  },
  draw({ domains }) {
    if (!domains) return unavailableState();
    if (domains.length === 0) return emptyState(translate('dashgrid.w.domains.none'));
    const filled = domains.filter(({ isFilled }) => isFilled);
    const latest = filled.toSorted((a, b) => b.at - a.at)[0];
    const label = translate('dashgrid.w.domains.filled');
    const chips = domains.map(({ slug, isFilled }) => ({
      label: domainLabel(slug),
      muted: !isFilled,
    }));
    const tone = filled.length === 0 ? { tone: 'warn' as const } : {};
    const html = statTile(String(filled.length), label, { of: String(domains.length), ...tone });
    if (!latest?.lastLine) return html + chipRow(chips);
    const confidence = filled.reduce((sum, domain) => sum + domain.confidence, 0) / filled.length;
    const about = translate('dashgrid.w.domains.lastPass', {
      name: domainLabel(latest.slug),
      when: latest.at > 0 ? relativeDayLabel(latest.at) : '—',
      pct: Math.round(confidence * 100),
    });
    const quote = escapeHtml(clipText(latest.lastLine, QUOTE_LENGTH));
    return `${html}${chipRow(chips)}<blockquote class="dash-w-quote">${quote}</blockquote>${subLine(about)}`;
  },
});

function lastBulletLine(text: string): string {
  const lines = text.split('\n').map((line) => line.replace(/^\s*[-*]\s+/, '').trim());
  return lines.findLast((line) => line !== '') ?? '';
}

function domainLabel(slug: string): string {
  const key = `identity.domain.${slug}`;
  const label = translate(key);
  return label === key ? domainTitle(slug) : label;
}
