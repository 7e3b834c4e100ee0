// Figures side by side, each with how it changed.

import './business.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import type { MetricSummary } from '#features/cockpit/common/metrics/read.ts';
import { datedLabel, deltaOf, type WriteNumber } from './figures.ts';

type Tile = readonly [label: string, figure: MetricSummary | undefined, write: WriteNumber];

export function figureTiles(tiles: readonly Tile[]): string {
  const cells = tiles.map(([label, figure, write]) => {
    const delta = figure && deltaOf(figure, write);
    const value = figure?.latest ? write(figure.latest.value) : '—';
    return `
      <div class="dash-w-kpi is-${delta?.tone ?? 'flat'}">
        <span class="dash-w-lbl">${escapeHtml(datedLabel(label, figure?.latest))}</span><b>${escapeHtml(value)}</b>
        <span class="dash-w-kpi-chip is-${delta?.tone ?? 'flat'}">${escapeHtml(delta?.text ?? '—')}</span>
      </div>`;
  });
  return `<div class="dash-w-kpis">${cells.join('')}</div>`;
}
