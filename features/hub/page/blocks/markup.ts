// What stands in each block until it is filled.

import { formatShortcut } from '#base/common/shortcuts.ts';

const figure = (slot: string, captionKey: string) => `
  <b class="vh-stat-num vh-stat-num-xl" data-slot="${slot}">—</b><span class="vh-stat-lbl" data-i18n="${captionKey}"></span>`;

const list = (slot: string) => `<ul class="vh-rc-list" data-slot="${slot}"></ul>`;

const place = (slot: string) =>
  `<div data-slot="${slot}"><span class="vh-widget-placeholder">…</span></div>`;

const meta = (slot: string) => `<span class="vh-card-meta" data-slot="${slot}"></span>`;

const action = (attribute: string, textKey: string, kind = 'btn-secondary') =>
  `<button type="button" class="vh-act ${kind}" ${attribute} data-i18n="${textKey}"></button>`;

/** Filled by nobody, but other code may look for it. */
const unseen = (slot: string) => `<span class="vh-hidden" data-slot="${slot}" hidden>—</span>`;

const BODIES: Readonly<Record<string, string>> = {
  inbox: `
    <b class="vh-stat-num vh-stat-num-xl" data-slot="inbox-count">—</b>
    <span class="vh-stat-lbl" data-slot="inbox-meta"></span><p class="vh-rc-sub" data-slot="inbox-extra"></p>`,
  'sr-dues': meta('sr-dues-meta') + list('flashcards-list') + unseen('sr-dues-count'),
  objectives: place('objectives-list'),
  'past-note': place('past-note-card'),
  'past-sr-card': place('past-sr-card-card'),
  'review-concept': place('review-concept-card'),
  intelligence: `
    <b class="vh-stat-num" data-slot="intelligence-name">—</b><span class="vh-stat-lbl" data-slot="intelligence-meta"></span>
    ${action('data-view="stats"', 'dashgrid.w.intelligence.open')}`,
  practice: [
    action('data-action="open-3d"', 'dash.practice.open3d', 'btn-primary'),
    action('data-view="bibliotheque"', 'dash.practice.library'),
    action('data-action="open-inbox"', 'dash.practice.inbox'),
    action('data-action="open-sr"', 'dash.practice.flashcards'),
  ].join(''),
  'resurface-cta': `
    ${list('resurface-list')}
    <button type="button" class="vh-act btn-primary" data-action="open-daily-resurface" data-slot="resurface-cta-btn"><span data-i18n="dash.resurface.start"></span> <kbd aria-hidden="true">${formatShortcut('mod+alt+R')}</kbd></button>`,
  streak: figure('streak-current', 'dash.streak.best'),
  'xp-monthly': [
    ...(['atomes', 'tensions', 'srs', 'streak'] as const).map((name) =>
      figure(`dash-cog-${name}`, `dash.xp.${name}`),
    ),
  ].join(''),
  'kpi-connections': figure('kpi-connections-value', 'dash.kpiConnections.sub'),
  'kpi-tensions': meta('kpi-tensions-meta') + list('tensions-list') + unseen('kpi-tensions-value'),
  'kpi-memorized': figure('kpi-memorized-value', 'dash.kpiMemorized.sub'),
  'kpi-atomized': figure('kpi-atomized-value', 'dash.kpiAtomized.sub'),
  'activity-heatmap': '<div class="vh-chart-host" data-slot="activity-heatmap"></div>',
};

export function blockBodyHtml(id: string): string {
  return BODIES[id] ?? '';
}
