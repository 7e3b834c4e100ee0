// A comparison: a table of what each thing is on each count.

import type { ComparisonSpec, VisualLabel } from '../spec/format.ts';
import { group, rect, textBlock } from '../svg/build.ts';
import { type FontWeight, layoutText } from '../svg/measure.ts';
import { markedPaint, marksOf, type Scene, type SceneContext, textFlags } from './frame.ts';
import { mixColor } from './palette.ts';

const CELL_GAP = 4;
const MIN_COLUMN = 72;
const MIN_ROW = 30;

export function layoutComparison(spec: ComparisonSpec, context: SceneContext, wrap: number): Scene {
  const { profile, palette } = context;
  const { margin, padX, padY, base } = profile;

  const cell = (label: VisualLabel, hole: string, weight: FontWeight, width = wrap) => ({
    block: layoutText(label.text || '—', width, base, weight),
    isEmpty: label.text === '',
    marks: marksOf(context, hole, label),
  });
  type Cell = ReturnType<typeof cell>;
  const items = spec.items.map((item, i) => cell(item, `item:${i}`, 600));
  const rows = spec.criteria.map((criterion, j) => ({
    name: cell(criterion.label, `criterion:${j}`, 600, Math.round(0.8 * wrap)),
    values: criterion.values.map((value, i) => cell(value, `cell:${j}:${i}`, 400)),
  }));

  const widthOf = (cells: readonly Cell[]) =>
    Math.max(MIN_COLUMN, ...cells.map(({ block }) => block.width + 2 * padX));
  const heightOf = (cells: readonly Cell[]) =>
    Math.max(MIN_ROW, ...cells.map(({ block }) => block.height + 2 * padY));
  const itemWidth = widthOf([...items, ...rows.flatMap(({ values }) => values)]);
  const nameWidth = widthOf(rows.map(({ name }) => name));

  const { surface, accent, line, ink, inkMuted } = palette;
  const looks = {
    item: { fill: mixColor(surface, accent, 0.22), stroke: mixColor(line, accent, 0.5) },
    name: { fill: mixColor(surface, line, 0.45), stroke: line },
    value: { fill: surface, stroke: line },
  };

  function draw(
    { block, isEmpty, marks }: Cell,
    look: keyof typeof looks,
    x: number,
    y: number,
    w: number,
    h: number,
  ): string {
    const paint = markedPaint({ ...looks[look], strokeWidth: 1 }, marks, inkMuted);
    const box = rect(x, y, w, h, 6, paint);
    if (marks.isHole) return box;
    const top = y + (h - block.height) / 2;
    return box + textBlock(block, x + padX, top, { fill: isEmpty ? inkMuted : ink });
  }

  const columnOf = (i: number) => margin + nameWidth + CELL_GAP + i * (itemWidth + CELL_GAP);
  const headHeight = heightOf(items);
  const body = items.map((item, i) =>
    draw(item, 'item', columnOf(i), margin, itemWidth, headHeight),
  );
  let top = margin + headHeight;
  for (const { name, values } of rows) {
    const height = heightOf([name, ...values]);
    top += CELL_GAP;
    body.push(draw(name, 'name', margin, top, nameWidth, height));
    body.push(...values.map((one, i) => draw(one, 'value', columnOf(i), top, itemWidth, height)));
    top += height;
  }
  return {
    width: 2 * margin + nameWidth + items.length * (itemWidth + CELL_GAP),
    height: top + margin,
    body: group(body.join('')),
    ...textFlags(
      [...items, ...rows.flatMap((row) => [row.name, ...row.values])].map(({ block }) => block),
    ),
  };
}
