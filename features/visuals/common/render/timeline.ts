// A timeline: events above and below an axis, or beside one where there is no room.

import type { TimelineEvent, TimelineSpec } from '../spec/format.ts';
import { circle, line } from '../svg/build.ts';
import { layoutText } from '../svg/measure.ts';
import { drawWords, marksOf, type Scene, type SceneContext, textFlags } from './frame.ts';
import { mixColor } from './palette.ts';

/** Levels of events on each side of the axis. */
const LEVELS = [0, 1, 2];
const FIRST_LEVEL = 16;
const LEVEL_GAP = 10;
/** Between two events of a level, and between an event and the stem of another. */
const CLEARANCE = 8;
const STEM_CLEARANCE = 4;

/**
 * The 3 between date and label is added again where the horizontal layout places the label, so
 * change both together.
 */
function textsOf(
  event: TimelineEvent,
  { profile }: SceneContext,
  whenMax: number,
  labelMax: number,
) {
  const when = layoutText(event.when.text, whenMax, profile.small, 600, 2);
  const label = layoutText(event.label.text, labelMax, profile.base, 400);
  const width = Math.max(when.width, label.width);
  return { event, when, label, width, height: when.height + 3 + label.height };
}

type EventTexts = ReturnType<typeof textsOf>;

/** A horizontal layout that cannot place every event has height 0 and a penalty that none outweighs. */
export function layoutTimelineHorizontal(
  { events }: TimelineSpec,
  context: SceneContext,
  wrap: number,
): Scene {
  const { margin } = context.profile;
  const blocks = inOrder(events).map((event) => textsOf(event, context, wrap, wrap));
  // Half of the first block lies before its point on the axis, and likewise half of the last one
  // after it, so both ends need that room. At least one event is required.
  const before = Math.max(blocks[0]!.width / 2, 8);
  const after = Math.max(blocks.at(-1)!.width / 2, 8);
  const spaces = blocks.length - 1;
  const wanted = spaces * Math.max(0.75 * wrap, 56);
  const room = context.maxWidth - 2 * margin - before - after;
  // Takes the wanted length if there is room, but never less than 44 for each space, even if the
  // drawing then exceeds `maxWidth`. With 5 events and a wrap of 100, 300 is wanted: room for 250
  // gives 250, room for 150 gives 176.
  const length = Math.max(spaces * 44, Math.min(wanted, room));
  const width = 2 * margin + before + after + length;
  const start = margin + before;

  const placed: PlacedEvent[] = [];
  for (const [i, block] of blocks.entries()) {
    // Events stand at equal distances; their dates play no part.
    const x = start + (spaces === 0 ? 0 : (length * i) / spaces);
    // Keeps the block inside the margins. The point `x` does not move with it, so a stem may meet
    // its block off the middle.
    const left = Math.min(Math.max(x - block.width / 2, margin), width - margin - block.width);
    const span = { x, left, right: left + block.width };
    const sides = i % 2 === 0 ? (['above', 'below'] as const) : (['below', 'above'] as const);
    // Both sides of a level come before the next level, so events stay as near to the axis as they
    // can. Neighbours start on opposite sides, and an event once placed is not moved again.
    const spots = LEVELS.flatMap((level) =>
      sides.map((side) => ({ ...block, ...span, side, level })),
    );
    const spot = spots.find((one) => placed.every((other) => areApart(one, other)));
    if (!spot) return { width, height: 0, body: '', penalty: 5 };
    placed.push(spot);
  }

  // Possible only after all events are placed, since the tallest event of a level decides where
  // the next one begins.
  const above = levelsOf(placed, 'above');
  const below = levelsOf(placed, 'below');
  const axis = margin + above.extent;
  // Offsets count away from the axis. Above it they lead to the lower edge of a block, so the
  // height is taken off as well.
  const topOf = ({ side, level, height }: PlacedEvent) =>
    side === 'below' ? axis + below.offsets[level]! : axis - above.offsets[level]! - height;
  const { axisPaint, stemPaint, dot, words } = pens(context);
  return {
    width,
    height: axis + below.extent + margin,
    body: [
      line(start - 12, axis, start + length + 12, axis, axisPaint),
      ...placed.map((one) => {
        const end = one.side === 'below' ? topOf(one) - 2 : topOf(one) + one.height + 2;
        return line(one.x, axis, one.x, end, stemPaint);
      }),
      ...placed.map(({ x }) => dot(x, axis)),
      ...placed.map((one) => {
        const [x, top] = [(one.left + one.right) / 2, topOf(one)];
        const labelTop = top + one.when.height + 3;
        return words(one, { x, top, anchor: 'middle' }, { x, top: labelTop, anchor: 'middle' });
      }),
    ].join(''),
    ...textFlags(placed.flatMap(({ when, label }) => [when, label])),
    penalty: 0.08 * Math.max(0, Math.max(above.used, below.used) - 1),
  };
}

interface PlacedEvent extends EventTexts {
  x: number;
  left: number;
  right: number;
  side: 'above' | 'below';
  level: number;
}

function areApart(one: PlacedEvent, other: PlacedEvent): boolean {
  if (one.side !== other.side) return true;
  if (one.level === other.level) {
    return one.right + CLEARANCE <= other.left || other.right + CLEARANCE <= one.left;
  }
  // The stem of the farther event passes through the nearer level, so only its `x` has to keep
  // clear of the nearer block; the blocks themselves may overlap sideways. A near block from 100
  // to 160 allows a far `x` up to 96 or from 164.
  const [near, far] = one.level < other.level ? [one, other] : [other, one];
  return far.x <= near.left - STEM_CLEARANCE || far.x >= near.right + STEM_CLEARANCE;
}

/** How far from the axis each level of a side begins, and where the last one ends. */
function levelsOf(placed: readonly PlacedEvent[], side: PlacedEvent['side']) {
  const events = placed.filter((event) => event.side === side);
  const offsets: number[] = [];
  let next = FIRST_LEVEL;
  for (const level of LEVELS) {
    offsets.push(next);
    const heights = events.filter((event) => event.level === level).map(({ height }) => height);
    // An empty level adds only the gap. If level 0 holds heights 30 and 20 and the rest are empty,
    // the offsets are 16, 56 and 66.
    next += Math.max(0, ...heights) + LEVEL_GAP;
  }
  const ends = events.map(({ level, height }) => offsets[level]! + height);
  const used = new Set(events.map(({ level }) => level)).size;
  return { offsets, used, extent: events.length === 0 ? 10 : Math.max(...ends) };
}

export function layoutTimelineVertical(
  { events }: TimelineSpec,
  context: SceneContext,
  wrap: number,
): Scene {
  const { margin, base } = context.profile;
  const blocks = inOrder(events).map((event) => textsOf(event, context, 110, wrap));
  // Dates end 14 before the axis, so the widest one still starts 2 inside the margin.
  const axis = margin + Math.max(...blocks.map(({ when }) => when.width)) + 16;
  const column = axis + 18;
  let next = margin;
  const rows = blocks.map((block) => {
    const top = next;
    const height = Math.max(block.when.height, block.label.height, 18);
    next += height + 16;
    // The dot is set from the top of the row and the font size, so it stays by the first line
    // however tall the row is.
    return { ...block, top, dotY: top + Math.round(1.3 * base) / 2 };
  });
  const { axisPaint, stemPaint, dot, words } = pens(context);
  return {
    width: column + Math.max(...blocks.map(({ label }) => label.width)) + margin,
    height: next - 16 + margin,
    body: [
      line(axis, rows[0]!.dotY, axis, rows.at(-1)!.dotY, axisPaint),
      ...rows.map(({ dotY }) => line(axis, dotY, column - 6, dotY, stemPaint) + dot(axis, dotY)),
      ...rows.map((row) => {
        const { top } = row;
        return words(row, { x: axis - 14, top, anchor: 'end' }, { x: column, top });
      }),
    ].join(''),
    ...textFlags(blocks.flatMap(({ when, label }) => [when, label])),
    penalty: 0.05,
  };
}

function inOrder(events: readonly TimelineEvent[]): readonly TimelineEvent[] {
  // One event without an order is enough to keep the given sequence for all.
  if (events.some(({ order }) => order === undefined)) return events;
  // Sorts a copy, so the spec stays as it was; events of equal order keep their sequence.
  return events.toSorted((a, b) => a.order! - b.order!);
}

interface WordPlace {
  x: number;
  top: number;
  anchor?: 'middle' | 'end';
}

function pens(context: SceneContext) {
  const { palette } = context;
  const { accent, ink, inkMuted, background, surfaceAlt } = palette;
  // The ring around a dot has to hide the axis beneath it, which a transparent colour could not
  // do.
  const around = background === 'transparent' ? surfaceAlt : background;
  return {
    axisPaint: { stroke: mixColor(palette.line, inkMuted, 0.45), strokeWidth: 2, linecap: 'round' },
    stemPaint: { stroke: palette.line, strokeWidth: 1.2 },
    dot: (x: number, y: number) =>
      circle(x, y, 4.5, { fill: accent, stroke: around, strokeWidth: 2 }),
    // Date and label are marked separately, the date under the event's id with `.when`, so one can
    // be a hole while the other is shown.
    words({ event, when, label }: EventTexts, whenAt: WordPlace, labelAt: WordPlace): string {
      const draw = (
        block: typeof when,
        at: WordPlace,
        fill: string,
        hole: string,
        source = event.label,
      ) =>
        drawWords(
          block,
          at.x,
          at.top,
          { fill, anchor: at.anchor },
          marksOf(context, hole, source),
          palette,
        );
      return (
        draw(when, whenAt, mixColor(accent, ink, 0.4), `${event.id}.when`, event.when) +
        draw(label, labelAt, ink, event.id)
      );
    },
  } as const;
}
