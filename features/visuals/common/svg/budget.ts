// Bounds what a drawing costs to turn into pixels. A harmless one can still take minutes: the bounds leave
// room for whatever Orvane draws itself, and for little more.

import { orRefusal, refuse, type SanitizeResult } from './refusal.ts';
import { sanitizeSvg } from './sanitize.ts';
import { isLongerThan } from './xml-text.ts';

export const SNAPSHOT_BUDGET = {
  bytes: 65_536,
  elements: 600,
  /** Characters of one text, with the parts that it has, and of all texts. */
  textChars: 1024,
  textTotal: 8192,
  pathData: 16_384,
  coordinate: 10_000,
  fontSize: 48,
  strokeWidth: 16,
  dashed: 128,
  markerRefs: 64,
  /** Of one marker, which is drawn again at each of its places. */
  markerElements: 8,
  markerData: 1024,
} as const;

/** Orvane never writes them, and they multiply the cost. */
const FORBIDDEN = 'opacity transform textLength lengthAdjust marker-start marker-mid'.split(' ');
const GEOMETRY = (
  'x y x1 y1 x2 y2 cx cy r rx ry width height d points viewBox refX refY markerWidth markerHeight ' +
  'dx dy letter-spacing stroke-dashoffset'
).split(' ');
const TEXTS = ['text', 'title', 'desc'];

const TOKEN = /<(\/?)([A-Za-z][A-Za-z0-9]*)((?: [A-Za-z0-9:_.-]+="[^"]*")*)(\/?)>|[^<]+/y;

/** The gate of every drawing that is kept in the vault or turned into pixels. */
export function sanitizeSnapshotSvg(svg: unknown): SanitizeResult {
  const safe = sanitizeSvg(svg);
  if (!safe.ok) return safe;
  return orRefusal(() => {
    checkCost(safe.svg);
    return safe.svg;
  });
}

/** Of a drawing in the form that `sanitizeSvg` gives it. */
function checkCost(svg: string): void {
  if (isLongerThan(svg, SNAPSHOT_BUDGET.bytes)) refuse('budget:bytes');
  const open: string[] = [];
  const total = { elements: 0, text: 0, path: 0, dashed: 0, markerRefs: 0 };
  let text = 0;
  let marker = { elements: 0, path: 0 };

  TOKEN.lastIndex = 0;
  while (TOKEN.lastIndex < svg.length) {
    const [token, isEnd, name, attributes = '', isClosed] =
      TOKEN.exec(svg) ?? refuse('budget:malformed');
    if (name === undefined) readText(token);
    else if (isEnd) open.pop();
    else {
      readElement(name, attributes);
      if (!isClosed) open.push(name);
    }
  }

  function readText(raw: string): void {
    const length = raw.replace(/&[a-z]+;/g, '&').length;
    text += length;
    total.text += length;
    const { textChars, textTotal } = SNAPSHOT_BUDGET;
    if (text > textChars || total.text > textTotal) refuse('budget:text');
  }

  function readElement(name: string, attributes: string): void {
    const isInMarker = open.includes('marker');
    if (++total.elements > SNAPSHOT_BUDGET.elements) refuse('budget:elements');
    if (isInMarker && ++marker.elements > SNAPSHOT_BUDGET.markerElements) refuse('budget:marker');
    if (name === 'marker') marker = { elements: 0, path: 0 };
    if (TEXTS.includes(name) && !open.some((parent) => TEXTS.includes(parent))) text = 0;

    const values = new Map<string, string>();
    for (const [, attribute = '', value = ''] of attributes.matchAll(/ ([^=]+)="([^"]*)"/g)) {
      checkAttribute(name, attribute, value);
      values.set(attribute, value);
      if (attribute.startsWith('marker-')) {
        if (isInMarker || ++total.markerRefs > SNAPSHOT_BUDGET.markerRefs) refuse('budget:marker');
      }
      if (attribute === 'stroke-dasharray' && value !== 'none') {
        if (++total.dashed > SNAPSHOT_BUDGET.dashed) refuse('budget:dash');
      }
      if (attribute === 'd' || attribute === 'points') {
        total.path += value.length;
        if (total.path > SNAPSHOT_BUDGET.pathData) refuse('budget:path');
        if (isInMarker) marker.path += value.length;
        if (marker.path > SNAPSHOT_BUDGET.markerData) refuse('budget:marker');
      }
    }
    if (open.length === 0) checkScale(values);
  }

  function checkAttribute(element: string, name: string, value: string): void {
    const { coordinate, fontSize, strokeWidth } = SNAPSHOT_BUDGET;
    const isFontBelow = name === 'font-family' && open.length > 0;
    if (FORBIDDEN.includes(name) || isFontBelow) refuse(`budget:attribute:${name}`);
    if (GEOMETRY.includes(name) && isBeyond(value, coordinate)) refuse('budget:coordinate');
    if (name === 'font-size' && isBeyond(value, fontSize)) refuse('budget:font-size');
    if (name === 'stroke-width' && isBeyond(value, strokeWidth)) refuse('budget:stroke-width');
    if (name === 'stroke-dasharray' && value !== 'none') {
      const isFair = numbersIn(value).every((dash) => dash >= 1 && dash <= coordinate);
      if (element !== 'rect' || !isFair) refuse('budget:dash');
    }
  }
}

/** A drawing may be scaled down, never up. */
function checkScale(root: ReadonlyMap<string, string>): void {
  const viewBox = root.get('viewBox');
  if (viewBox === undefined) return;
  const [, , width = 0, height = 0] = numbersIn(viewBox);
  const isFair =
    width >= Number(root.get('width') ?? 0) && height >= Number(root.get('height') ?? 0);
  if (!isFair) refuse('budget:scale');
}

function isBeyond(value: string, limit: number): boolean {
  return numbersIn(value).some((number) => Math.abs(number) > limit);
}

/** The letters of a path are skipped. */
function numbersIn(value: string): number[] {
  return (value.match(/-?(?:\d+\.?\d*|\.\d+)/g) ?? []).map(Number);
}
