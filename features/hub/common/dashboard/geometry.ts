// Between the cells of a board and the pixels of its canvas.

import {
  type Box,
  boardRowCount,
  clampCell,
  GRID_COLUMNS,
  MIN_CARD_ROWS,
  type WidgetPlacement,
} from './placement.ts';

export const GRID_GAP = 14;

const ROW_HEIGHT = 31;
/** With less, the figures of a card are cut off. */
const MIN_ROW_HEIGHT = 26;
const MAX_CARD_ROWS = 80;
const MIN_CANVAS_WIDTH = 320;
const UNMEASURED_WIDTH = 960;
/** Below the last row and its gap, as the page has it. */
const PAGE_FOOT = 30;
const PREVIEW_STEP = 4;

export interface CanvasSize {
  width: number;
  rowHeight: number;
}

/** In pixels. */
export interface PixelBox {
  left: number;
  top: number;
  width: number;
  height: number;
}

export type CardGesture = 'move' | 'resize';

export function canvasWidth(measured: number): number {
  return Math.max(MIN_CANVAS_WIDTH, measured || UNMEASURED_WIDTH);
}

/** Of a board that shall not scroll: lower where all of it then fits, else as usual. */
export function fittedRowHeight(
  placements: readonly Box[],
  canvasTop: number,
  pageBottom: number,
): number {
  const rows = Math.max(1, boardRowCount(placements));
  const height = Math.floor((pageBottom - canvasTop - PAGE_FOOT) / rows) - GRID_GAP;
  return height < MIN_ROW_HEIGHT ? ROW_HEIGHT : Math.min(ROW_HEIGHT, height);
}

export function rowHeightOf(
  fitToPage: boolean,
  ...place: Parameters<typeof fittedRowHeight>
): number {
  return fitToPage ? fittedRowHeight(...place) : ROW_HEIGHT;
}

/** As many rows as `height` pixels need. */
export function rowsFor(height: number): number {
  return Math.ceil((height + GRID_GAP) / (ROW_HEIGHT + GRID_GAP));
}

export function canvasHeight(placements: readonly Box[], rowHeight: number): number {
  return Math.max(1, boardRowCount(placements)) * (rowHeight + GRID_GAP);
}

export function cellToPixels({ x, y, w, h }: Box, { width, rowHeight }: CanvasSize): PixelBox {
  const [column, row] = [columnPitch(width), rowHeight + GRID_GAP];
  return {
    left: x * column,
    top: y * row,
    width: Math.max(0, w * column - GRID_GAP),
    height: Math.max(0, h * row - GRID_GAP),
  };
}

/** So many that a card is never narrower than the lowest one is high. */
export function minCardColumns(width: number): number {
  const lowest = MIN_CARD_ROWS * (ROW_HEIGHT + GRID_GAP);
  return clampCell(lowest / columnPitch(width), 1, GRID_COLUMNS);
}

/** Where a card that was taken at `origin` lands after the pointer went `dx` and `dy` pixels. */
export function gestureTarget(
  gesture: CardGesture,
  origin: WidgetPlacement,
  { dx, dy }: { dx: number; dy: number },
  canvas: CanvasSize,
): WidgetPlacement {
  const { left, top, width, height } = cellToPixels(origin, canvas);
  const [column, row] = [columnPitch(canvas.width), canvas.rowHeight + GRID_GAP];
  if (gesture === 'move') {
    const x = clampCell((left + dx) / column, 0, GRID_COLUMNS - 1);
    return { ...origin, x, y: Math.max(0, Math.round((top + dy) / row)) };
  }
  const w = clampCell((width + dx) / column, minCardColumns(canvas.width), GRID_COLUMNS);
  return { ...origin, w, h: clampCell((height + dy) / row, MIN_CARD_ROWS, MAX_CARD_ROWS) };
}

/** What the card looks like on its way. */
export function gesturePreview(
  gesture: CardGesture,
  origin: WidgetPlacement,
  { dx, dy }: { dx: number; dy: number },
  canvas: CanvasSize,
): PixelBox {
  const box = cellToPixels(origin, canvas);
  const [right, down] = [dx, dy].map((by) => Math.round(by / PREVIEW_STEP) * PREVIEW_STEP);
  if (gesture === 'move') {
    return { ...box, left: box.left + right!, top: Math.max(0, box.top + down!) };
  }
  const smallest = { ...origin, w: minCardColumns(canvas.width), h: MIN_CARD_ROWS };
  const { width, height } = cellToPixels(smallest, canvas);
  return {
    ...box,
    width: Math.max(width, box.width + right!),
    height: Math.max(height, box.height + down!),
  };
}

function columnPitch(width: number): number {
  return (width + GRID_GAP) / GRID_COLUMNS;
}
