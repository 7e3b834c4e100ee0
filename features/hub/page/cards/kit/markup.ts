// The markup that cards share. Texts are escaped here; whoever calls has translated them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';

export interface ActionRow {
  act: string;
  title: string;
  meta?: string | undefined;
}

/**
 * One sentence on what will appear, the shape that it will have, and at most one button that makes it happen.
 * The shape is drawn as the full card draws it, without figures or words.
 */
export function emptyState(text: string, button = '', shape = ''): string {
  const outline = shape && `<div class="dash-w-shape" aria-hidden="true" inert>${shape}</div>`;
  return `<div class="dash-w-empty"><p class="dash-w-empty-t">${escapeHtml(text)}</p>${outline}${button}</div>`;
}

/** Of a list. */
export function listShape(rows = 3): string {
  return `<ul class="dash-w-list">${'<li class="dash-w-line"></li>'.repeat(rows)}</ul>`;
}

export function unavailableState(): string {
  return emptyState(translate('dashgrid.unavailable'));
}

/** The number of a card, and what it counts. */
export function statTile(
  value: string,
  label: string,
  { of, tone, delta }: { of?: string; tone?: 'ok' | 'warn' | 'alert'; delta?: StatDelta } = {},
): string {
  const total = of === undefined ? '' : `<small> / ${escapeHtml(of)}</small>`;
  return `
    <div class="dash-w-stat ${tone ? `dash-w-stat-${tone}` : ''}">
      <span class="dash-w-num">${escapeHtml(value)}${total}</span>
      <span class="dash-w-lbl">${escapeHtml(label)}</span>
      ${delta ? deltaHtml(delta) : ''}
    </div>`;
}

export interface StatDelta {
  text: string;
  tone: 'up' | 'down' | 'flat';
  compare?: string;
}

function deltaHtml({ text, tone, compare }: StatDelta): string {
  const against = compare ? `<span class="dash-w-sub">${escapeHtml(compare)}</span>` : '';
  return `<span class="dash-w-kpi-chip is-${tone}">${escapeHtml(text)}</span>${against}`;
}

export function actionList(rows: readonly ActionRow[]): string {
  const items = rows.map(
    ({ act, title, meta }) => `
      <li><button type="button" class="ui-row dash-w-row" data-act="${escapeHtml(act)}">
        <span class="ui-row-t dash-w-row-t">${escapeHtml(title)}</span>
        ${meta ? `<span class="ui-row-m dash-w-row-m">${escapeHtml(meta)}</span>` : ''}
      </button></li>`,
  );
  return `<ul class="dash-w-list">${items.join('')}</ul>`;
}

/** Left out where one of its `needs`, such as the option that it leads to, is missing. */
export function ctaButton(label: string, act: string, ...needs: readonly unknown[]): string {
  if (needs.some((need) => !need)) return '';
  return `<button type="button" class="btn-secondary btn-sm dash-w-cta" data-act="${escapeHtml(act)}">${escapeHtml(label)}</button>`;
}

/** Leads to the statistics of the home page. */
export function statsViewButton(): string {
  return `<button type="button" class="btn-secondary btn-sm dash-w-cta" data-view="stats">${translate('dashgrid.w.intelligence.open')}</button>`;
}

export function chipRow(chips: readonly { label: string; muted?: boolean }[]): string {
  const spans = chips.map(
    ({ label, muted }) =>
      `<span class="ctl-chip dash-w-chip ${muted ? 'is-muted' : ''}">${escapeHtml(label)}</span>`,
  );
  return `<div class="dash-w-chips">${spans.join('')}</div>`;
}

export function subLine(text: string): string {
  return `<p class="dash-w-sub">${escapeHtml(text)}</p>`;
}
