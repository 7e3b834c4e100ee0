// A board on a page that became too narrow for it: fewer and wider columns, which may be arranged apart. How it
// lies on the full page stays as it is.

import { GRID_GAP } from './geometry.ts';
import {
  clampCell,
  firstFreeSlot,
  GRID_COLUMNS,
  inOrder,
  placementsOverlap,
  type WidgetPlacement,
} from './placement.ts';

/** Of a card that is still read with ease, in pixels. */
const READABLE_WIDTH = 230;
export const MAX_LANES = 3;

/** Undefined where the board fits as it was arranged. */
export function lanesFor(
  widgets: readonly WidgetPlacement[],
  canvasWidth: number,
): number | undefined {
  const needed = (READABLE_WIDTH + GRID_GAP) / (canvasWidth + GRID_GAP);
  const lanes = Math.max(1, Math.floor(1 / needed));
  const isCut = widgets.some(({ w }) => w / GRID_COLUMNS < needed);
  return lanes <= MAX_LANES && isCut ? lanes : undefined;
}

/** Cards without a place among the `arranged` follow in the order of the full page. */
export function inLanes(
  widgets: readonly WidgetPlacement[],
  lanes: number,
  arranged: readonly WidgetPlacement[] = [],
): WidgetPlacement[] {
  const placed = arranged.flatMap(({ id, x, y, w, h }) => {
    const widget = widgets.find((widget) => widget.id === id);
    return widget ? [{ ...widget, x, y, w, h }] : [];
  });
  const lane = GRID_COLUMNS / lanes;
  for (const widget of inOrder(widgets)) {
    if (placed.some(({ id }) => id === widget.id)) continue;
    const w = clampCell(widget.w / lane, 1, lanes) * lane;
    placed.push({ ...widget, ...firstFreeSlot(placed, w, widget.h), w });
  }
  const isArranged = (id: string) => arranged.some((widget) => widget.id === id);
  for (const [at, widget] of placed.entries()) {
    if (!isArranged(widget.id)) placed[at] = { ...widget, w: roomOf(widget, placed, lane) };
  }
  return placed;
}

/** Its width with the lanes that nothing stands in beside it: no page has a ragged edge. */
function roomOf(widget: WidgetPlacement, all: readonly WidgetPlacement[], lane: number): number {
  let { w } = widget;
  for (; widget.x + w < GRID_COLUMNS; w += lane) {
    const beside = { ...widget, x: widget.x + w, w: lane };
    if (all.some((other) => other.id !== widget.id && placementsOverlap(other, beside))) break;
  }
  return w;
}
