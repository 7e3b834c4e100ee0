// Where cards may lie on a board: inside its 24 columns, never on one another, and as far up as they go.

export const GRID_COLUMNS = 24;
export const MIN_CARD_ROWS = 4;
export const MAX_WIDGETS_PER_BOARD = 12;

const MAX_CARD_ROWS = 80;
const LAST_ROW = 9999;
const SEARCHED_ROWS = 400;
const CONFIG_VALUE_LENGTH = 400;

export type WidgetConfig = Readonly<Record<string, string>>;

/** In cells of the grid. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface WidgetPlacement extends Box {
  /** Of the card: its kind, and from the second one on `#` and a number. */
  id: string;
  cfg?: WidgetConfig;
}

export function normalizePlacement(placement: WidgetPlacement): WidgetPlacement {
  const w = clampCell(placement.w, 1, GRID_COLUMNS);
  const cfg = sanitizeWidgetConfig(placement.cfg);
  return {
    id: placement.id,
    x: clampCell(placement.x, 0, GRID_COLUMNS - w),
    y: clampCell(placement.y, 0, LAST_ROW),
    w,
    h: clampCell(placement.h, MIN_CARD_ROWS, MAX_CARD_ROWS),
    ...(cfg && { cfg }),
  };
}

/** What is no number takes the lower bound. */
export function clampCell(value: number, low: number, high: number): number {
  return Number.isFinite(value) ? Math.min(high, Math.max(low, Math.round(value))) : low;
}

/** Texts under names, none too long; undefined when nothing is left. */
export function sanitizeWidgetConfig(value: unknown): WidgetConfig | undefined {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
  const kept = Object.entries(value).flatMap(([key, text]) =>
    key !== '' && typeof text === 'string' ? [[key, text.slice(0, CONFIG_VALUE_LENGTH)]] : [],
  );
  return kept.length > 0 ? Object.fromEntries(kept) : undefined;
}

export function placementsOverlap(a: Box, b: Box): boolean {
  return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

/** Cards rise until they touch another or the top. The pinned one stays where it is. */
export function compactPlacements(
  placements: readonly WidgetPlacement[],
  pinnedId?: string,
): WidgetPlacement[] {
  const settled = placements.filter(({ id }) => id === pinnedId);
  for (const placement of inOrder(placements)) {
    if (placement.id === pinnedId) continue;
    let { y } = placement;
    while (y > 0 && isFree({ ...placement, y: y - 1 }, settled)) y--;
    settled.push({ ...placement, y });
  }
  return inOrder(settled);
}

/** Whatever was stored, as a board: the later of two cards on one place goes below the earlier. */
export function resolvePlacements(placements: readonly WidgetPlacement[]): WidgetPlacement[] {
  return compactPlacements(pushDown([], placements.map(normalizePlacement)));
}

/** The moved card keeps the place that was chosen for it; the others flow around it. */
export function placeMovedWidget(
  placements: readonly WidgetPlacement[],
  moved: WidgetPlacement,
): WidgetPlacement[] {
  const first = normalizePlacement(moved);
  const others = placements.filter(({ id }) => id !== moved.id).map(normalizePlacement);
  return compactPlacements(pushDown([first], inOrder(others)), moved.id);
}

/** Back to where the cards lay `before`. Those that came since stay, with what their settings say by now. */
export function placeAsBefore(
  placements: readonly WidgetPlacement[],
  before: readonly WidgetPlacement[],
): WidgetPlacement[] {
  const placed = placements.map((placement) => {
    const { x, y, w, h } = before.find(({ id }) => id === placement.id) ?? placement;
    return { ...placement, x, y, w, h };
  });
  return placed.length > before.length ? resolvePlacements(placed) : placed;
}

/** A step of a card by the keyboard; up and down it passes whatever lies in its way. */
export function placeSteppedWidget(
  placements: readonly WidgetPlacement[],
  card: WidgetPlacement,
  [dx, dy]: readonly [dx: number, dy: number],
): WidgetPlacement[] {
  const next = normalizePlacement({ ...card, x: card.x + dx, y: card.y + dy });
  const inWay = placements.filter(
    ({ id, ...box }) => id !== card.id && placementsOverlap(box, next),
  );
  if (dy === 0 || inWay.length === 0) return placeMovedWidget(placements, next);
  if (dy < 0) {
    return placeMovedWidget(placements, { ...card, y: Math.min(...inWay.map(({ y }) => y)) });
  }
  // Those that were below rise, and the card after them.
  return compactPlacements(placeMovedWidget(placements, { ...card, y: boardRowCount(inWay) }));
}

/** The highest place, then the leftmost, where a card of this size fits. */
export function firstFreeSlot(
  placements: readonly WidgetPlacement[],
  width: number,
  height: number,
): Pick<Box, 'x' | 'y'> {
  const w = clampCell(width, 1, GRID_COLUMNS);
  const h = Math.max(MIN_CARD_ROWS, height);
  for (let y = 0; y < SEARCHED_ROWS; y++) {
    for (let x = 0; x <= GRID_COLUMNS - w; x++) {
      if (isFree({ x, y, w, h }, placements)) return { x, y };
    }
  }
  return { x: 0, y: boardRowCount(placements) };
}

export function boardRowCount(placements: readonly Box[]): number {
  return Math.max(0, ...placements.map(({ y, h }) => y + h));
}

function pushDown(
  settled: readonly WidgetPlacement[],
  placements: readonly WidgetPlacement[],
): WidgetPlacement[] {
  const all = [...settled];
  for (const placement of placements) {
    let { y } = placement;
    while (!isFree({ ...placement, y }, all)) y++;
    all.push({ ...placement, y });
  }
  return all;
}

function isFree(box: Box, placements: readonly Box[]): boolean {
  return !placements.some((other) => placementsOverlap(box, other));
}

/** From the top, and from the left. */
export function inOrder(placements: readonly WidgetPlacement[]): WidgetPlacement[] {
  return [...placements].sort((a, b) => a.y - b.y || a.x - b.x);
}
