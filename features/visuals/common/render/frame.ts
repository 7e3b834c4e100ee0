// What all layouts share: how large things are, which layout fits best, and how words are marked.

import type { VisualLabel, VisualSpec } from '../spec/format.ts';
import { el, FONT_STACK, fmt, group, type Paint, rect, SVG_NS, textBlock } from '../svg/build.ts';
import { type FontWeight, layoutText, type TextLayout } from '../svg/measure.ts';
import { xmlText } from '../svg/xml-text.ts';
import type { VisualPalette } from './palette.ts';

/** `page`: as large as a page allows; `block`: between the paragraphs of a note. */
export type RenderDisplay = 'page' | 'block';

export interface DisplayProfile {
  /** Sizes of letters: most labels, details and dates, the root of a tree. */
  base: number;
  small: number;
  large: number;
  /** Inside a box. */
  padX: number;
  padY: number;
  radius: number;
  /** Around the drawing. */
  margin: number;
  gap: number;
  /** Widest labels that are tried, in this order. */
  labelMax: readonly number[];
  maxWidth: number;
}

export const DISPLAY_PROFILES: Readonly<Record<RenderDisplay, DisplayProfile>> = {
  block: {
    base: 13,
    small: 11.5,
    large: 14.5,
    padX: 10,
    padY: 7,
    radius: 8,
    margin: 14,
    gap: 12,
    labelMax: [168, 140, 116, 96, 80],
    maxWidth: 760,
  },
  page: {
    base: 15,
    small: 13,
    large: 16.5,
    padX: 12,
    padY: 8,
    radius: 10,
    margin: 22,
    gap: 16,
    labelMax: [220, 180, 150, 124, 100],
    maxWidth: 1280,
  },
};

export interface SceneContext {
  palette: VisualPalette;
  profile: DisplayProfile;
  display: RenderDisplay;
  maxWidth: number;
  /** Labels that are covered: see `recall.ts`. */
  holes: ReadonlySet<string>;
  specHash: string;
  lang: VisualSpec['lang'];
}

/** A drawing in its natural size. */
export interface Scene {
  width: number;
  height: number;
  body: string;
  defs?: string;
  /** Some word was broken, some label was cut. */
  broken?: boolean;
  truncated?: boolean;
  /** What else speaks against it. */
  penalty?: number;
}

/** These words do not stand in the source. */
const ADDED_DASH = '4 3';
/** These words are covered. */
const HOLE_DASH = '2 3';

/** The first layout that fits without harm, else the one that suffers least. */
export function chooseScene(layouts: readonly (() => Scene)[], maxWidth: number): Scene {
  let best: Scene | undefined;
  let lowest = Number.POSITIVE_INFINITY;
  for (const layout of layouts) {
    const scene = layout();
    const { width, broken, truncated, penalty = 0 } = scene;
    const overflow = 1 - Math.min(1, maxWidth / Math.max(width, 1));
    const cost = overflow + (broken ? 0.2 : 0) + (truncated ? 0.1 : 0) + penalty;
    if (cost < 1e-9) return scene;
    if (cost < lowest - 1e-9) [best, lowest] = [scene, cost];
  }
  return best!;
}

export function textFlags(
  blocks: readonly (TextLayout | undefined)[],
): Pick<Scene, 'broken' | 'truncated'> {
  return {
    broken: blocks.some((block) => block?.broken),
    truncated: blocks.some((block) => block?.truncated),
  };
}

/** The drawing as a document of its own, never larger than it is by nature. */
export function frameScene(
  scene: Scene,
  { palette, maxWidth }: Pick<SceneContext, 'palette' | 'maxWidth'>,
  alt: string,
): { svg: string; width: number; height: number } {
  const [width, height] = [Math.max(scene.width, 1), Math.max(scene.height, 1)];
  const scale = Math.min(1, maxWidth / width);
  const outer = { width: scale < 1 ? maxWidth : width, height: height * scale };
  const { background } = palette;
  const content = [
    alt === '' ? '' : el('title', {}, xmlText(alt)),
    scene.defs ? el('defs', {}, scene.defs) : '',
    background === 'transparent' ? '' : rect(0, 0, width, height, 0, { fill: background }),
    scene.body,
  ];
  const viewBox = `0 0 ${fmt(width)} ${fmt(height)}`;
  const root = { xmlns: SVG_NS, ...outer, viewBox, 'font-family': FONT_STACK };
  return {
    svg: el('svg', root, content.join('')),
    width: Number(fmt(outer.width)),
    height: Number(fmt(outer.height)),
  };
}

export interface NodeBox {
  block: TextLayout;
  w: number;
  h: number;
}

export function nodeBox(
  text: string,
  maxWidth: number,
  size: number,
  weight: FontWeight,
  { padX, padY }: DisplayProfile,
  minWidth: number,
): NodeBox {
  const block = layoutText(text, maxWidth, size, weight);
  return { block, w: Math.max(minWidth, block.width + 2 * padX), h: block.height + 2 * padY };
}

/** What a label is marked with: it is covered, or its words are not in the source. */
export interface LabelMarks {
  isHole: boolean;
  isAdded: boolean;
}

export function marksOf(
  { holes }: SceneContext,
  hole: string,
  label: VisualLabel | undefined,
): LabelMarks {
  return { isHole: holes.has(hole), isAdded: label?.added_by_kivo === true };
}

/** The outline of a box with such a label. */
export function markedPaint(paint: Paint, { isHole, isAdded }: LabelMarks, muted: string): Paint {
  if (isHole) return { ...paint, stroke: muted, dash: HOLE_DASH };
  return isAdded ? { ...paint, dash: ADDED_DASH } : paint;
}

export function drawNodeBox(
  { block, w, h }: NodeBox,
  x: number,
  y: number,
  radius: number,
  paint: Paint,
  marks: LabelMarks,
  { ink, inkMuted }: VisualPalette,
): string {
  const stroked = { strokeWidth: 1.2, ...paint };
  const box = rect(x, y, w, h, radius, markedPaint(stroked, marks, inkMuted));
  if (marks.isHole) return group(box);
  const top = y + (h - block.height) / 2;
  return group(box + textBlock(block, x + w / 2, top, { fill: ink, anchor: 'middle' }));
}

/** Words without a box of their own: covered by a slot, or framed when they are not in the source. */
export function drawWords(
  block: TextLayout,
  x: number,
  top: number,
  { fill, anchor }: { fill: string; anchor?: 'middle' | 'end' | undefined },
  marks: LabelMarks,
  { inkMuted }: VisualPalette,
): string {
  const { width, height } = block;
  const left = anchor === 'middle' ? x - width / 2 : anchor === 'end' ? x - width : x;
  const outline = (dash: string) =>
    rect(left - 3, top - 1, width + 6, height + 2, 4, {
      fill: 'none',
      stroke: inkMuted,
      strokeWidth: 1,
      dash,
    });
  if (marks.isHole) return outline(HOLE_DASH);
  return textBlock(block, x, top, { fill, anchor }) + (marks.isAdded ? outline(ADDED_DASH) : '');
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

/** The length of things in a row. */
export function rowLength(lengths: readonly number[], gap: number): number {
  return sum(lengths) + Math.max(0, lengths.length - 1) * gap;
}
