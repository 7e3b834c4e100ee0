// Drawings as small as a word: they stand inside a sentence.

import type {
  ChartSpec,
  ComparisonSpec,
  PipelineSpec,
  VisualLabel,
  VisualSpec,
} from '../spec/format.ts';
import { line, type Paint, path, pt, rect, textAt } from '../svg/build.ts';
import { textWidth } from '../svg/measure.ts';
import { cleanText } from '../svg/xml-text.ts';
import { markedPaint, rowLength, type Scene, sum } from './frame.ts';
import { mixColor, type VisualPalette } from './palette.ts';

/** The widest that a sentence can take. */
export const INLINE_MAX_WIDTH = 360;

/**
 * Upper limits that miniProblem checks before any width is compared with INLINE_MAX_WIDTH. A spec
 * can keep within all of them and still be refused because its measured drawing is too wide.
 */
const CAPS = {
  steps: 4,
  stepLetters: 18,
  items: 2,
  criteria: 3,
  cellLetters: 14,
  points: 8,
  series: 1,
} as const;

const textOf = (label: VisualLabel | undefined) => cleanText(label?.text ?? '');
/**
 * Counts code points, not UTF-16 units, so an emoji stored as a surrogate pair counts once.
 */
const lengthOf = (label: VisualLabel) => [...textOf(label)].length;
/**
 * Uses `||` because cleaned text can be empty as well as missing; both get the dash.
 */
const cellOf = (label: VisualLabel | undefined) => textOf(label) || '—';
const isAdded = (label: VisualLabel | undefined) => label?.added_by_kivo === true;

/** Why a drawing cannot stand inside a sentence; undefined when it can. */
export function miniProblem(spec: VisualSpec): string | undefined {
  // The first rule that fails gives the answer, so the order decides which reason is reported.
  // Counts and shape come first, the measured width last. The sizes come from the same functions
  // that draw, so the width checked here is the width of the finished scene.
  switch (spec.type) {
    case 'pipeline': {
      if (spec.steps.length > CAPS.steps) return 'mini-steps';
      if (spec.steps.some(({ detail }) => detail)) return 'mini-detail';
      if (!isChain(spec)) return 'mini-edges';
      if (spec.cyclic) return 'mini-cyclic';
      const isLong = spec.steps.some(({ label }) => lengthOf(label) > CAPS.stepLetters);
      return isLong || pipelineSizes(spec).width > INLINE_MAX_WIDTH ? 'mini-label' : undefined;
    }
    case 'comparison': {
      if (spec.items.length !== CAPS.items) return 'mini-items';
      if (spec.criteria.length > CAPS.criteria) return 'mini-criteria';
      // Criterion names and values obey the same letter limit as the items. An empty cell counts
      // as 0 letters here, though comparisonSizes still measures the dash that will be drawn for
      // it.
      const cells = spec.criteria.flatMap(({ label, values }) => [label, ...values]);
      const isLong = [...spec.items, ...cells].some((cell) => lengthOf(cell) > CAPS.cellLetters);
      return isLong || comparisonSizes(spec).width > INLINE_MAX_WIDTH ? 'mini-cell' : undefined;
    }
    case 'chart':
      // Must precede the next two lines: both they and chartSizes read the first series without a
      // check.
      if (spec.series.length !== CAPS.series) return 'mini-series';
      if (spec.series[0]!.points.length > CAPS.points) return 'mini-points';
      return chartSizes(spec).width > INLINE_MAX_WIDTH ? 'mini-label' : undefined;
    default:
      return 'mini-type';
  }
}

/** Each step leads to the next one, and to no other. */
function isChain({ steps, edges }: PipelineSpec): boolean {
  // Without edges the order of the steps is the chain.
  if (!edges || edges.length === 0) return true;
  // With n steps, n - 1 edges that include every neighbouring pair leave no place for a branch or
  // a jump. For a, b, c the edges must be `a b` and `b c`; `a b` with `a c` has the right count
  // but lacks `b c`. Labelled edges are refused since miniPipeline draws arrows without words.
  const pairs = new Set(edges.map(({ from, to }) => `${from} ${to}`));
  return (
    edges.every(({ label }) => !label) &&
    edges.length === steps.length - 1 &&
    steps.slice(1).every(({ id }, i) => pairs.has(`${steps[i]!.id} ${id}`))
  );
}

/**
 * Does not repeat the checks of miniProblem, so ask that first. A branching pipeline, for
 * instance, would be drawn as a plain chain, because miniPipeline never looks at the edges.
 */
export function miniScene(spec: VisualSpec, palette: VisualPalette): Scene {
  if (spec.type === 'pipeline') return miniPipeline(spec, palette);
  if (spec.type === 'comparison') return miniComparison(spec, palette);
  if (spec.type === 'chart') return miniChart(spec, palette);
  throw new RangeError('mini-type');
}

/** The drawing in words. */
export function inlineSummary(spec: VisualSpec): string {
  // Empty parts are dropped before joining, so no stray comma or colon remains. Title `Plan` with
  // items A and B and one criterion gives `Plan: A / B, Cost: 1 / 2`; without a title the text
  // starts at `A / B`.
  const parts = summaryParts(spec).filter((part) => part !== '');
  return [textOf(spec.title), parts.join(', ')].filter((part) => part !== '').join(': ');
}

function summaryParts(spec: VisualSpec): string[] {
  if (spec.type === 'pipeline') return [spec.steps.map(({ label }) => textOf(label)).join(' → ')];
  if (spec.type === 'comparison') {
    const rows = spec.criteria.map(
      ({ label, values }) => `${textOf(label)}: ${values.map(cellOf).join(' / ')}`,
    );
    return [spec.items.map(textOf).join(' / '), ...rows];
  }
  // Other types have no words of their own here, which leaves inlineSummary with the title alone.
  if (spec.type !== 'chart') return [];
  const { name, points } = spec.series[0]!;
  // Takes `raw`, the number as it was written, not the parsed `value`. The trim removes the space
  // that an empty label would leave in front.
  const list = points.map(({ label, raw }) => `${textOf(label)} ${raw}`.trim()).join(', ');
  return [(name ? `${textOf(name)}: ` : '') + list + (spec.unit ? ` (${spec.unit})` : '')];
}

const CHIP = { height: 20, padX: 7, minWidth: 26, gap: 16 };

/**
 * Measures with size 11 and weight 600, the same that miniPipeline writes with; change both
 * together or words will outgrow their chips. The extra 2 is one unit on each side, enough for the
 * outer half of the 1.6 stroke. Chips of 26 and 40 give 2 + 26 + 16 + 40 = 84.
 */
function pipelineSizes({ steps }: PipelineSpec) {
  const chips = steps.map(({ label }) =>
    Math.max(CHIP.minWidth, textWidth(textOf(label), 11, 600) + 2 * CHIP.padX),
  );
  return { chips, width: 2 + rowLength(chips, CHIP.gap) };
}

function miniPipeline(spec: PipelineSpec, palette: VisualPalette): Scene {
  const { surface, accent, ink, inkMuted } = palette;
  const { chips, width } = pipelineSizes(spec);
  const middle = 1 + CHIP.height / 2;
  const first = { fill: mixColor(surface, accent, 0.22), stroke: accent, strokeWidth: 1.6 };
  const next = { fill: surface, stroke: mixColor(palette.line, accent, 0.35), strokeWidth: 1.2 };
  const arrow: Paint = {
    fill: 'none',
    stroke: mixColor(palette.line, inkMuted, 0.55),
    strokeWidth: 1.4,
    linecap: 'round',
    linejoin: 'round',
  };
  let x = 1;
  const body = spec.steps.map(({ label }, i) => {
    const chip = chips[i]!;
    const marks = { isHole: false, isAdded: isAdded(label) };
    // A hole is never shown at this size; the only mark that a chip can carry is that it was
    // added.
    const paint = markedPaint(i === 0 ? first : next, marks, inkMuted);
    const style = { fill: ink, anchor: 'middle' } as const;
    const drawn =
      rect(x, 1, chip, CHIP.height, 6, paint) +
      textAt(textOf(label), x + chip / 2, middle + 11 * 0.35, 11, 600, style);
    // Must be read before `x` moves on. The arrow keeps 3 away from both chips, so 10 of the 16
    // between them is shaft.
    const [start, tip] = [x + chip + 3, x + chip + CHIP.gap - 3];
    x += chip + CHIP.gap;
    // Nothing follows the last chip, so it gets no arrow.
    if (i === chips.length - 1) return drawn;
    const shaft = `M${pt(start, middle)}L${pt(tip, middle)}`;
    const head = `M${pt(tip - 3, middle - 3)}L${pt(tip, middle)}L${pt(tip - 3, middle + 3)}`;
    return drawn + path(shaft + head, arrow);
  });
  return { width, height: CHIP.height + 2, body: body.join('') };
}

const TABLE = { row: 12, baseline: 9.6, padX: 6, gap: 11, labelGap: 4 };

/**
 * Shared by the check and the drawing; sizes and weights must match those passed to `write`. Each
 * column brings its own gap in front. With items 40 wide and one column of name 30 and value 20,
 * the column is 54, and the whole is 1 + 12 + 40 + 54 + 11 = 118.
 */
function comparisonSizes({ items, criteria }: ComparisonSpec) {
  const itemWidth = Math.max(...items.map((item) => textWidth(textOf(item), 10, 600)));
  const columns = criteria.map(({ label, values }) => {
    const name = textWidth(textOf(label), 10, 500);
    const value = Math.max(...values.map((one) => textWidth(cellOf(one), 10, 400)));
    return { name, width: name + TABLE.labelGap + value };
  });
  const widths = columns.map((column) => column.width + TABLE.gap);
  return { itemWidth, columns, width: 1 + 2 * TABLE.padX + itemWidth + sum(widths) };
}

function miniComparison(spec: ComparisonSpec, palette: VisualPalette): Scene {
  const { ink, inkMuted } = palette;
  const { itemWidth, columns, width } = comparisonSizes(spec);
  // Two rows of 12, which holds only because miniProblem demands exactly two items.
  const height = 2 * TABLE.row;

  function write(
    label: VisualLabel,
    row: number,
    x: number,
    weight: 400 | 500 | 600,
    fill: string,
  ) {
    // An empty cell becomes a muted dash and gets no frame, even if it is marked as added. The
    // frame is 11 high in a row of 12, so frames in both rows do not touch.
    const text = cellOf(label);
    const isEmpty = textOf(label) === '';
    const color = isEmpty ? inkMuted : fill;
    const top = row * TABLE.row;
    const words = textAt(text, x, top + TABLE.baseline, 10, weight, { fill: color });
    if (isEmpty || !isAdded(label)) return words;
    const frame = { fill: 'none', stroke: inkMuted, strokeWidth: 1 };
    const marked = markedPaint(frame, { isHole: false, isAdded: true }, inkMuted);
    return words + rect(x - 2, top + 0.5, textWidth(text, 10, weight) + 4, 11, 3, marked);
  }

  // Goes first, so that bars and words lie on top of it.
  const body = [rect(0.5, 0, width - 1, height, 6, { fill: palette.surface })];
  for (const [row, item] of spec.items.entries()) {
    body.push(write(item, row, 0.5 + TABLE.padX, 600, ink));
  }
  let x = 0.5 + TABLE.padX + itemWidth + TABLE.gap;
  for (const [i, { label, values }] of spec.criteria.entries()) {
    // Halfway through the gap in front of the column, 5.5 to the left of its words.
    const bar = x - TABLE.gap / 2;
    body.push(line(bar, 3, bar, height - 3, { stroke: palette.line, strokeWidth: 1 }));
    const valueX = x + columns[i]!.name + TABLE.labelGap;
    for (const [row, value] of values.entries()) {
      // The criterion's name is repeated in each row, since this small table has no heading row.
      body.push(write(label, row, x, 500, inkMuted), write(value, row, valueX, 400, ink));
    }
    x += columns[i]!.width + TABLE.gap;
  }
  return { width, height, body: body.join('') };
}

/**
 * Each point owns a slot of 10, of which a bar fills 7; line charts put their dots in the middle
 * of those 7.
 */
const PLOT = { bar: 7, slot: 10, top: 2, height: 18, gap: 5 };

/** The first and the last number stand beside the plot. */
function chartSizes({ series }: ChartSpec) {
  const { points } = series[0]!;
  // A single point has its number only at the end, else the same number would stand on both sides.
  const first = points.length > 1 ? cleanText(points[0]!.raw) : '';
  const last = cleanText(points.at(-1)?.raw ?? '');
  // An empty number takes neither width nor gap; `|| 0` turns the empty string back into a number.
  const start = 1 + ((first && textWidth(first, 10, 500) + PLOT.gap) || 0);
  // The last slot has no space after its bar: four points take 4 * 10 - 3 = 37.
  const end = start + points.length * PLOT.slot - (PLOT.slot - PLOT.bar);
  const lastWidth = (last && PLOT.gap + textWidth(last, 10, 600)) || 0;
  return { points, first, last, start, end, width: end + lastWidth + 1 };
}

function miniChart(spec: ChartSpec, palette: VisualPalette): Scene {
  const { points, first, last, start, end, width } = chartSizes(spec);
  const middle = PLOT.top + PLOT.height / 2;
  const baseline = middle + 10 * 0.35;
  const color = palette.series[0]!;
  const paintOf = (label: VisualLabel): Paint =>
    isAdded(label) ? { fill: 'none', stroke: color, strokeWidth: 1, dash: '4 3' } : { fill: color };
  const values = points.map(({ value }) => value);
  // Bars grow from zero, so zero must be in their range. A line uses only the range of its own
  // values.
  const zero = spec.kind === 'bar' ? [0] : [];
  const [low, high] = [Math.min(...zero, ...values), Math.max(...zero, ...values)];
  const body = [
    textAt(first, 1, baseline, 10, 500, { fill: palette.inkMuted }),
    textAt(last, end + PLOT.gap, baseline, 10, 600, { fill: palette.ink }),
  ];
  /** 0 at the top. */
  const partOf = (value: number) => (high / 2 - value / 2) / (high / 2 - low / 2);

  // partOf halves its numbers before subtracting, so that a range such as -1.5e308 to 1.5e308 does
  // not overflow. It would divide by zero when high equals low, so both versions of `yOf` handle
  // that case first.
  if (spec.kind === 'bar') {
    const yOf = (value: number) => PLOT.top + (high === low ? 0 : partOf(value) * PLOT.height);
    const axis = mixColor(palette.line, palette.inkMuted, 0.75);
    body.push(line(start - 1, yOf(0), end + 1, yOf(0), { stroke: axis, strokeWidth: 1 }));
    for (const [i, { value, label }] of points.entries()) {
      // Negative bars hang below the axis. For values 4 and -2 the axis lies at 2 + 4/6 * 18 = 14:
      // the first bar runs from 2 to 14, the second from 14 to 20.
      const top = Math.min(yOf(value), yOf(0));
      // At least 1 high, or a value of 0 would vanish.
      const height = Math.max(1, Math.abs(yOf(value) - yOf(0)));
      body.push(rect(start + i * PLOT.slot, top, PLOT.bar, height, 1.5, paintOf(label)));
    }
  } else {
    // Equal values, or a single one, give a level line at half height.
    const yOf = (value: number) => (high === low ? middle : PLOT.top + partOf(value) * PLOT.height);
    const places = values.map((value, i) => [start + 3.5 + i * PLOT.slot, yOf(value)] as const);
    const d = places.map(([x, y], i) => `${i === 0 ? 'M' : 'L'}${pt(x, y)}`).join('');
    const paint = { fill: 'none', stroke: color, strokeWidth: 1.5 };
    body.push(path(d, { ...paint, linecap: 'round', linejoin: 'round' }));
    for (const [i, [x, y]] of places.entries()) {
      // Two half circles of radius 2, because an SVG arc that ends where it starts draws nothing.
      const dot = `M${pt(x - 2, y)}A2 2 0 1 0 ${pt(x + 2, y)}A2 2 0 1 0 ${pt(x - 2, y)}Z`;
      body.push(path(dot, paintOf(points[i]!.label)));
    }
  }
  return { width, height: PLOT.height + 2 * PLOT.top, body: body.join('') };
}
