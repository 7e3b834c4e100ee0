// Writes drawings as text, in the very form that `sanitizeSvg` gives them: the same drawing is the same text.

import type { FontWeight, TextLayout } from './measure.ts';
import { escapeAttr, xmlText } from './xml-text.ts';

export const SVG_NS = 'http://www.w3.org/2000/svg';
/** A drawing shown as an image sees only the fonts of the system. */
export const FONT_STACK =
  "Geist, -apple-system, BlinkMacSystemFont, 'Segoe UI', system-ui, sans-serif";

type Attributes = Readonly<Record<string, string | number | undefined>>;

export interface Paint {
  fill?: string | undefined;
  /** Defaults to 1. */
  fillOpacity?: number | undefined;
  stroke?: string | undefined;
  /** Only with a stroke. */
  strokeWidth?: number | undefined;
  dash?: string | undefined;
  linecap?: 'round' | undefined;
  linejoin?: 'round' | undefined;
}

export interface TextStyle {
  fill: string;
  /** Defaults to the start. */
  anchor?: 'middle' | 'end' | undefined;
}

/** A number with one decimal at most. */
export function fmt(value: number): string {
  if (!Number.isFinite(value)) return '0';
  const bounded = Math.max(-1e7, Math.min(value, 1e7));
  return String(Math.round(bounded * 10) / 10 || 0);
}

/** A place in the data of a path. */
export function pt(x: number, y: number): string {
  return `${fmt(x)} ${fmt(y)}`;
}

/** Attributes stand in the order given; those without a value are left out. */
export function el(tag: string, attributes: Attributes, inner = ''): string {
  let written = `<${tag}`;
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined) continue;
    written += ` ${name}="${typeof value === 'number' ? fmt(value) : escapeAttr(value)}"`;
  }
  return inner === '' ? `${written}/>` : `${written}>${inner}</${tag}>`;
}

function paintAttributes(paint: Paint): Attributes {
  return {
    fill: paint.fill,
    'fill-opacity': paint.fillOpacity,
    stroke: paint.stroke,
    'stroke-width': paint.stroke === undefined ? undefined : paint.strokeWidth,
    'stroke-dasharray': paint.dash,
    'stroke-linecap': paint.linecap,
    'stroke-linejoin': paint.linejoin,
  };
}

export function rect(
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  paint: Paint,
): string {
  const corners = radius === 0 ? undefined : radius;
  return el('rect', { x, y, width, height, rx: corners, ...paintAttributes(paint) });
}

export function line(x1: number, y1: number, x2: number, y2: number, paint: Paint): string {
  return el('line', { x1, y1, x2, y2, ...paintAttributes(paint) });
}

/** `marker`: id of the arrow head at its end. */
export function path(d: string, paint: Paint, marker?: string): string {
  const end = marker === undefined ? undefined : `url(#${marker})`;
  return el('path', { d, ...paintAttributes(paint), 'marker-end': end });
}

export function circle(cx: number, cy: number, r: number, paint: Paint): string {
  return el('circle', { cx, cy, r, ...paintAttributes(paint) });
}

export function group(inner: string): string {
  return inner === '' ? '' : el('g', {}, inner);
}

/** Of a part inside a drawing: drawings on one page never share one, unless they are the same. */
export function svgId(specHash: string, name: string): string {
  return `zv-${specHash.slice(0, 8)}-${name}`;
}

/** Lines of text below `top`. */
export function textBlock(block: TextLayout, x: number, top: number, style: TextStyle): string {
  const { lines, lineHeight, size, weight } = block;
  const look = textAttributes(size, weight, style);
  const placed = lines.map((text, i) => {
    const y = top + i * lineHeight + lineHeight / 2 + 0.35 * size;
    return { text: xmlText(text), x, y };
  });
  const [first, ...others] = placed;
  if (!first) return '';
  if (others.length === 0) return el('text', { x, y: first.y, ...look }, first.text);
  return el('text', look, placed.map(({ text, y }) => el('tspan', { x, y }, text)).join(''));
}

/** One line on its baseline. */
export function textAt(
  text: string,
  x: number,
  y: number,
  size: number,
  weight: FontWeight,
  style: TextStyle,
): string {
  return text === ''
    ? ''
    : el('text', { x, y, ...textAttributes(size, weight, style) }, xmlText(text));
}

function textAttributes(size: number, weight: FontWeight, { fill, anchor }: TextStyle): Attributes {
  return { 'font-size': size, 'font-weight': weight, fill, 'text-anchor': anchor };
}
