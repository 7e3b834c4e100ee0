// Where the guided tour puts its light and its words, in pixels of the window.

import {
  TOUR_ARROW_SIZE,
  TOUR_BUBBLE_GAP,
  TOUR_EDGE_MARGIN,
  TOUR_SPOT_PADDING,
  type TourSide,
} from './tables.ts';

export interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

/** Smaller elements count as absent. */
const LEAST_ANCHOR = 4;
const SPOT_EDGE = 4;
const LEAST_SPOT = 8;
/** Keeps the arrow off the round corners of the bubble. */
const ARROW_INSET = 12;
const DISTANCE = TOUR_BUBBLE_GAP + TOUR_ARROW_SIZE;

export function canPointAt({ left, top, width, height }: Box, view: Size): boolean {
  const isInView = left < view.width && top < view.height && left + width > 0 && top + height > 0;
  return width >= LEAST_ANCHOR && height >= LEAST_ANCHOR && isInView;
}

/** The lit part of the window: what the step points at, and a little around it. */
export function spotlightOver(anchor: Box, view: Size): Box {
  const along = (start: number, length: number, room: number) => {
    const from = within(start - TOUR_SPOT_PADDING, SPOT_EDGE, room - LEAST_SPOT);
    return [from, within(length + 2 * TOUR_SPOT_PADDING, LEAST_SPOT, room - from - SPOT_EDGE)];
  };
  const [left, width] = along(anchor.left, anchor.width, view.width) as [number, number];
  const [top, height] = along(anchor.top, anchor.height, view.height) as [number, number];
  return { left, top, width, height };
}

/** `arrow` is measured along the side of the bubble that faces the anchor. */
export function placeBubble(
  anchor: Box,
  bubble: Size,
  view: Size,
  preferred: TourSide = 'right',
): { side: TourSide; left: number; top: number; arrow: number } {
  const right = anchor.left + anchor.width;
  const bottom = anchor.top + anchor.height;
  const middle = { x: anchor.left + anchor.width / 2, y: anchor.top + anchor.height / 2 };
  const sides: Record<TourSide, { room: number; need: number; left: number; top: number }> = {
    right: {
      room: view.width - right,
      need: bubble.width,
      left: right + DISTANCE,
      top: middle.y - bubble.height / 2,
    },
    bottom: {
      room: view.height - bottom,
      need: bubble.height,
      left: middle.x - bubble.width / 2,
      top: bottom + DISTANCE,
    },
    left: {
      room: anchor.left,
      need: bubble.width,
      left: anchor.left - DISTANCE - bubble.width,
      top: middle.y - bubble.height / 2,
    },
    top: {
      room: anchor.top,
      need: bubble.height,
      left: middle.x - bubble.width / 2,
      top: anchor.top - DISTANCE - bubble.height,
    },
  };
  const order = [...new Set([preferred, ...(Object.keys(sides) as TourSide[])])];
  const roomiest = order.reduce((best, side) =>
    sides[side].room > sides[best].room ? side : best,
  );
  const side = order.find((side) => sides[side].room >= sides[side].need + DISTANCE) ?? roomiest;

  const keepIn = (start: number, length: number, room: number) =>
    within(start, TOUR_EDGE_MARGIN, room - length - TOUR_EDGE_MARGIN);
  const left = keepIn(sides[side].left, bubble.width, view.width);
  const top = keepIn(sides[side].top, bubble.height, view.height);
  const isBeside = side === 'left' || side === 'right';
  const [target, length] = isBeside
    ? [middle.y - top, bubble.height]
    : [middle.x - left, bubble.width];
  const arrow = within(
    target - TOUR_ARROW_SIZE,
    ARROW_INSET,
    length - ARROW_INSET - TOUR_ARROW_SIZE,
  );
  return { side, left, top, arrow };
}

/** Where there is no room between them, `least` holds. */
function within(value: number, least: number, most: number): number {
  return Math.max(least, Math.min(value, most));
}
