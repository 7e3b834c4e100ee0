// A board that nobody has arranged yet takes no room for what it cannot show.

import { boardRowCount, type WidgetPlacement } from './placement.ts';

/**
 * Leaves out the rows that only cards without data would fill. `emptyRows` says how many of its rows such a
 * card needs; cards that it does not name keep theirs, and so do their neighbours.
 */
export function foldEmptyRows(
  placements: readonly WidgetPlacement[],
  emptyRows: ReadonlyMap<string, number>,
): WidgetPlacement[] {
  /** For each row, how many above it stay. */
  const above = [0];
  for (let row = 0; row < boardRowCount(placements); row++) {
    const stays = placements.some(
      ({ id, y, h }) => row >= y && row < y + Math.min(h, emptyRows.get(id) ?? h),
    );
    above.push(above[row]! + Number(stays));
  }
  return placements.map((placement) => {
    const y = above[placement.y]!;
    return { ...placement, y, h: above[placement.y + placement.h]! - y };
  });
}
