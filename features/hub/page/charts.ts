// The few charts of the home page, drawn as SVG and markup. Their colours are read when they are drawn.

import './charts.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale } from '#base/page/i18n.ts';

export const CHART_COLORS = {
  red: '--trysk-red',
  violet: '--chart-violet',
  accent: '--accent-ink',
  blue: '--trysk-blue',
  amber: '--trysk-amber',
  emerald: '--trysk-emerald',
  dim: '--txt-3',
} as const;

export type ChartColor = keyof typeof CHART_COLORS;

const SPARKLINE_MAX_POINTS = 90;
/** How far the curve runs along with its neighbours before it bends. */
const SMOOTH_TENSION = 0.9;
const LABEL_ROOM = 32;
const BAR_STEP_MS = 40;

type Point = readonly [x: number, y: number];

export interface BarRow {
  label: string;
  value: number;
  /** Of the note that a click opens. */
  href?: string;
}

export interface BarOptions {
  color?: ChartColor;
  /** Characters. */
  labelCap?: number;
  /** Of a full bar; the largest value without it. */
  max?: number;
  formatValue?(value: number): string;
}

export function renderBars(
  container: HTMLElement,
  rows: readonly BarRow[],
  { color = 'violet', labelCap = 28, max, formatValue = formatCompact }: BarOptions = {},
): void {
  const full = max ?? Math.max(0, ...rows.map(({ value }) => value));
  const bars = rows.map(({ label, value, href }, i) => {
    const share = full > 0 ? Math.min(1, Math.max(0, value) / full) : 0;
    const text = label.length > labelCap ? `${label.slice(0, labelCap - 1)}…` : label;
    const style = `--tx-bar-w: ${(share * 100).toFixed(2)}%; --tx-bar-color: var(${CHART_COLORS[color]}); transition-delay: ${i * BAR_STEP_MS}ms`;
    return `
      <div class="tx-bar-row" title="${escapeHtml(label)}" data-href="${escapeHtml(href ?? '')}">
        <span class="tx-bar-label">${escapeHtml(text)}</span>
        <span class="tx-bar-track"><i class="tx-bar-fill" style="${style}"></i></span>
        <span class="tx-bar-val">${escapeHtml(formatValue(value))}</span>
      </div>`;
  });
  mountChart(container, `<div class="tx-chart tx-bar">${bars.join('')}</div>`);
}

export interface RadarAxis {
  label: string;
  /** From 0 to 1. */
  value: number;
  sub?: string;
}

export function renderRadar(
  container: HTMLElement,
  axes: readonly RadarAxis[],
  { size = 240, rings = 3 } = {},
): void {
  if (axes.length < 3) {
    mountChart(container, '<div class="tx-chart-empty">Min 3 axes</div>');
    return;
  }
  const centre = size / 2;
  const radius = centre - LABEL_ROOM;
  const angles = axes.map((_, i) => (i / axes.length) * 2 * Math.PI - Math.PI / 2);
  const at = (angle: number, distance: number): Point => [
    centre + distance * Math.cos(angle),
    centre + distance * Math.sin(angle),
  ];
  const points = axes.map(({ value }, i) =>
    at(angles[i]!, radius * Math.min(1, Math.max(0, value))),
  );
  const circles = Array.from(
    { length: rings },
    (_, i) =>
      `<circle class="tx-radar-ring" cx="${centre}" cy="${centre}" r="${((radius * (i + 1)) / rings).toFixed(1)}"/>`,
  );
  const spokes = angles.map((angle) => {
    const [x, y] = at(angle, radius).map((place) => place.toFixed(1));
    return `<line class="tx-radar-spoke" x1="${centre}" y1="${centre}" x2="${x}" y2="${y}"/>`;
  });
  const outline = smoothClosedPath(points, centre, centre, radius);
  const dots = points.map(
    ([x, y]) => `<circle class="tx-radar-dot" cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="2.5"/>`,
  );
  const labels = axes.map(({ label, sub }, i) => {
    const [x, y] = at(angles[i]!, radius + 14);
    const place = `x="${x.toFixed(1)}" text-anchor="${anchorAt(angles[i]!)}"`;
    const below = sub
      ? `<text class="tx-radar-sub" ${place} y="${(y + 12).toFixed(1)}">${escapeHtml(sub)}</text>`
      : '';
    return `<text class="tx-radar-label" ${place} y="${y.toFixed(1)}">${escapeHtml(label)}</text>${below}`;
  });
  mountChart(
    container,
    `<svg class="tx-chart tx-radar" width="${size}" height="${size}" viewBox="0 0 ${size} ${size}">
      ${[...circles, ...spokes].join('')}<path class="tx-radar-poly" d="${outline}"/>${[...dots, ...labels].join('')}
    </svg>`,
  );
}

function anchorAt(angle: number): 'start' | 'middle' | 'end' {
  if (Math.abs(Math.cos(angle)) < 0.2) return 'middle';
  return Math.cos(angle) > 0 ? 'start' : 'end';
}

/** Through all points and round again, never leaving the circle. Empty for fewer than three. */
export function smoothClosedPath(
  points: readonly Point[],
  centreX: number,
  centreY: number,
  radius: number,
): string {
  const count = points.length;
  if (count < 3) return '';
  const point = (i: number) => points[(i + count) % count]!;
  const write = ([x, y]: Point) => `${x.toFixed(1)},${y.toFixed(1)}`;
  /** From `start`, along the line between the neighbours `from` and `to`. */
  const control = (start: Point, from: Point, to: Point): Point => {
    const x = start[0] + ((to[0] - from[0]) / 6) * SMOOTH_TENSION - centreX;
    const y = start[1] + ((to[1] - from[1]) / 6) * SMOOTH_TENSION - centreY;
    const excess = Math.max(1, Math.hypot(x, y) / radius);
    return [centreX + x / excess, centreY + y / excess];
  };
  const curves = points.map((start, i) => {
    const end = point(i + 1);
    const first = control(start, point(i - 1), end);
    const second = control(end, point(i + 2), start);
    return `C${[first, second, end].map(write).join(' ')}`;
  });
  return `M${write(points[0]!)}${curves.join('')}Z`;
}

/** In units of its own drawing. */
const SPARKLINE_WIDTH = 100;

export interface SparklineOptions {
  height?: number;
  color?: ChartColor;
}

/** As wide as its place, also when that changes. */
export function renderSparkline(
  container: HTMLElement,
  series: readonly number[],
  { height = 32, color = 'accent' }: SparklineOptions = {},
): void {
  const values = series.slice(-SPARKLINE_MAX_POINTS);
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const step = values.length > 1 ? SPARKLINE_WIDTH / (values.length - 1) : 0;
  const points = values.map((value, i) => {
    const y = height - 2 - ((value - least) / (most - least || 1)) * (height - 4);
    return `${(i * step).toFixed(2)},${y.toFixed(2)}`;
  });
  const line = points.join(' ');
  const shape =
    points.length > 0
      ? `<polygon points="0,${height} ${line} ${SPARKLINE_WIDTH},${height}"/><polyline points="${line}"/>`
      : '';
  mountChart(
    container,
    `<svg class="tx-chart tx-spark" style="--tx-spark-color: var(${CHART_COLORS[color]})" width="100%" height="${height}" viewBox="0 0 ${SPARKLINE_WIDTH} ${height}" preserveAspectRatio="none">${shape}</svg>`,
  );
}

/** Shows the chart, which then comes in. */
function mountChart(container: HTMLElement, markup: string): void {
  container.innerHTML = markup;
  const chart = container.firstElementChild;
  chart?.classList.add('tx-chart-mount');
  requestAnimationFrame(() => chart?.classList.add('tx-chart-in'));
}

/** 999, 1.5k, 2M; "—" for what is no number. */
export function formatCompact(value: number): string {
  if (!Number.isFinite(value)) return '—';
  if (Math.round(value) < 1000) return Math.round(value).toLocaleString(currentLocale());
  const thousands = Math.round(value / 100) / 10;
  return thousands < 1000 ? `${thousands}k` : `${Math.round(value / 100_000) / 10}M`;
}

/** Of a share from 0 to 1. A little is never nothing, and almost all is not yet all. */
export function formatPercent(ratio: number): string {
  if (!Number.isFinite(ratio)) return '—';
  const percent = ratio * 100;
  if (percent >= 99.95) return '100%';
  return `${percent > 0 && percent < 1 ? percent.toFixed(1) : Math.round(percent)}%`;
}
