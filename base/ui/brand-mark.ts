// Orvane's mark: a faceted core in a sixteen-pointed halo, or its silhouette in the colour of text.

import { escapeHtml } from '../common/escape-html.ts';

export interface BrandMarkOptions {
  className?: string;
  /** Begins the classes of the parts; marks that are styled apart need one each. */
  partPrefix?: string;
  /** Names the mark for screen readers; without it they pass it over. */
  title?: string;
}

const CENTRE = 256;
const HALO_RADIUS = 248;
const CORE_RADIUS = 149.3;
/** Where the sides of neighbouring squares cross. */
const STAR_VALLEYS = ring(16, 210.9, 11.25);

const HALO_STOPS = [
  [0, '#fbd3e2'],
  [0.52, '#e98bb4'],
  [0.68, '#b9508f'],
  [0.84, '#7a2f78'],
  [1, '#4a1f66'],
] as const;

/** The hexagon's corners, clockwise from the top, and the triangle inside it. */
const [TOP, HIGH, LOW, BOTTOM, LOW_LEFT, HIGH_LEFT] = ring(6, CORE_RADIUS, -90) as Corners;
const INNER_TOP = [256, 168] as const;
const INNER_RIGHT = [332, 300] as const;
const INNER_LEFT = [180, 300] as const;

const FACETS = [
  ['#e98bb4', INNER_TOP, INNER_RIGHT, INNER_LEFT],
  ['#b9508f', INNER_TOP, INNER_RIGHT, HIGH],
  ['#7a2f78', INNER_RIGHT, INNER_LEFT, BOTTOM],
  ['#f4b3cd', INNER_LEFT, INNER_TOP, HIGH_LEFT],
  ['#fbd3e2', INNER_TOP, HIGH_LEFT, TOP],
  ['#dd7cab', INNER_TOP, TOP, HIGH],
  ['#8a3a86', INNER_RIGHT, HIGH, LOW],
  ['#5e2468', INNER_RIGHT, LOW, BOTTOM],
  ['#93407f', INNER_LEFT, BOTTOM, LOW_LEFT],
  ['#cf6d9f', INNER_LEFT, LOW_LEFT, HIGH_LEFT],
] as const;

export function createBrandMark(options?: BrandMarkOptions): SVGSVGElement {
  const template = document.createElement('template');
  template.innerHTML = facetedMarkHtml(options);
  return template.content.firstElementChild as SVGSVGElement;
}

/** The same as markup. */
export function facetedMarkHtml({
  className = 'zm-mark',
  partPrefix = 'zm',
  title,
}: BrandMarkOptions = {}): string {
  const gradient = `${partPrefix}-halo-g`;
  const plates = [0, 1, 2, 3].map((at) => {
    const square = path(ring(4, HALO_RADIUS, at * 22.5));
    return `<path class="${partPrefix}-plate ${partPrefix}-plate-${at}" d="${square}"/>`;
  });
  const facets = FACETS.map(
    ([fill, ...corners], at) =>
      `<path class="${partPrefix}-facet ${partPrefix}-facet-${at}" style="--fi:${at}" fill="${fill}" d="${path(corners)}"/>`,
  );
  const stops = HALO_STOPS.map(
    ([offset, color]) => `<stop offset="${offset}" stop-color="${color}"/>`,
  );
  return `<svg class="${escapeHtml(className)}" viewBox="0 0 512 512" ${accessMarkup(title)}>${titleMarkup(title)}<defs><radialGradient id="${gradient}" gradientUnits="userSpaceOnUse" cx="${CENTRE}" cy="${CENTRE}" r="${HALO_RADIUS}">${stops.join('')}</radialGradient></defs><g class="${partPrefix}-halo" fill="url(#${gradient})" fill-opacity="0.72">${plates.join('')}</g><g class="${partPrefix}-core">${facets.join('')}</g></svg>`;
}

/** The silhouette as markup, in the colour of the text around it: for where the facets would blur. */
export function createBrandMarkHtml({
  className = 'zm-mark',
  title,
}: BrandMarkOptions = {}): string {
  return `<svg class="${escapeHtml(className)}" viewBox="0 0 512 512" fill="currentColor" ${accessMarkup(title)}>${titleMarkup(title)}<path fill-rule="evenodd" d="${SILHOUETTE}"/></svg>`;
}

type Point = readonly [x: number, y: number];
type Corners = [Point, Point, Point, Point, Point, Point];

/** The star with a hexagonal hole, and a smaller hexagon inside that. */
const SILHOUETTE = [
  path(ring(16, HALO_RADIUS, 0).flatMap((tip, at) => [tip, STAR_VALLEYS[at] as Point])),
  path(ring(6, CORE_RADIUS, -90)),
  path(ring(6, 92, -90)),
].join('');

function accessMarkup(title: string | undefined): string {
  return title ? 'role="img"' : 'aria-hidden="true"';
}

function titleMarkup(title: string | undefined): string {
  return title ? `<title>${escapeHtml(title)}</title>` : '';
}

/** `count` points on a circle about the centre, clockwise from `degrees`. */
function ring(count: number, radius: number, degrees: number): Point[] {
  return Array.from({ length: count }, (_, at) => {
    const angle = ((degrees + (at * 360) / count) * Math.PI) / 180;
    return [round(CENTRE + radius * Math.cos(angle)), round(CENTRE + radius * Math.sin(angle))];
  });
}

function path(points: readonly Point[]): string {
  return `M${points.map((point) => point.join(' ')).join('L')}Z`;
}

function round(value: number): number {
  return Math.round(value * 10) / 10;
}
