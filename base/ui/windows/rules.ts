// Where the managed windows lie: two side by side, or one over the whole work area.

export type WindowZone = 'left' | 'right' | 'full';

export const ZONES = ['left', 'full', 'right'] as const satisfies readonly WindowZone[];

/** Two sheets of 360 pixels and the gap between them. */
const SPLIT_WIDTH_PX = 732;

export function normalizeZone(value: unknown): WindowZone {
  return value === 'left' || value === 'right' ? value : 'full';
}

/** Windows in one zone lie on each other; a full one and a side one are in each other's way. */
export function zonesConflict(a: WindowZone, b: WindowZone): boolean {
  return a !== b && (a === 'full' || b === 'full');
}

/**
 * The zone for a window that wishes one: the wish where it disturbs nobody, else a free side, else
 * on the window that was used last.
 */
export function pickFreeZone(
  wish: WindowZone,
  taken: readonly WindowZone[],
  lastFocused: WindowZone | null,
): WindowZone {
  const disturbs = (zone: WindowZone) => taken.some((other) => zonesConflict(zone, other));
  if (!disturbs(wish)) return wish;
  const sides: readonly WindowZone[] =
    lastFocused === 'left' ? ['right', 'left'] : ['left', 'right'];
  const free = sides.find((side) => !taken.includes(side) && !disturbs(side));
  if (free) return free;
  if (lastFocused && taken.includes(lastFocused)) return lastFocused;
  return taken.at(-1) ?? wish;
}

export interface TabDrop {
  /** A tab inside a window, as those of the note reader. */
  isSubTab: boolean;
  currentZone: WindowZone;
  targetZone: WindowZone;
  targetOccupiedByOther: boolean;
}

export function tabDropAction(drop: TabDrop): 'detach' | 'swap' | 'move-window' | 'noop' {
  const { isSubTab, currentZone, targetZone, targetOccupiedByOther } = drop;
  const isElsewhere = targetZone !== currentZone;
  const toOtherSide = targetZone !== 'full' && isElsewhere;
  if (isSubTab && toOtherSide && !targetOccupiedByOther) return 'detach';
  if (!isSubTab && (!isElsewhere || !targetOccupiedByOther)) return 'move-window';
  return toOtherSide && currentZone !== 'full' && targetOccupiedByOther ? 'swap' : 'noop';
}

/** The work area begins at `left` and ends with the window's inner width. */
export interface WorkArea {
  left: number;
  width: number;
}

export function snapZoneAt(x: number, { left, width }: WorkArea): WindowZone {
  const fraction = (x - left) / Math.max(1, width - left);
  if (fraction < 0.33) return 'left';
  return fraction > 0.67 ? 'right' : 'full';
}

/** From where to where a window in `zone` reaches. */
export function zoneSpan(zone: WindowZone, { left, width }: WorkArea, gap: number) {
  const middle = left + (width - left) / 2;
  return {
    from: zone === 'right' ? middle + gap / 2 : left + gap,
    to: zone === 'left' ? middle - gap / 2 : width - gap,
  };
}

export function isNarrow({ left, width }: WorkArea): boolean {
  return width - left < SPLIT_WIDTH_PX;
}

/** The second note pane takes the chosen side, the reader the other. */
export function splitPaneZones(side: unknown): { paneZone: WindowZone; readerZone: WindowZone } {
  return side === 'left'
    ? { paneZone: 'left', readerZone: 'right' }
    : { paneZone: 'right', readerZone: 'left' };
}

/** For the pane that remains when a split view closes. */
export function splitCloseLayout(): { survivorZone: WindowZone } {
  return { survivorZone: 'full' };
}
