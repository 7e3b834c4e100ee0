// A board that nobody has arranged yet takes no room for what it cannot show.

import { boardRowCount, type WidgetPlacement } from './placement.ts';

/**
 * Leaves out the rows that only cards without data would fill. `emptyRows` says how many of its rows such a
 * card needs. Other cards keep all of theirs, and so does what lies beside them or between the cards.
 */
export function foldEmptyRows(
  placements: readonly WidgetPlacement[],
  emptyRows: ReadonlyMap<string, number>,
): WidgetPlacement[] {
  /** For each row, how many above it stay. */
  const above = [0];
  for (let row = 0; row < boardRowCount(placements); row++) {
    const here = placements.filter(({ y, h }) => row >= y && row < y + h);
    const hasEmpty = here.some(({ id }) => emptyRows.has(id));
    const isNeeded = here.some(({ id, y, h }) => row < y + (emptyRows.get(id) ?? h));
    above.push(above[row]! + Number(isNeeded || !hasEmpty));
  }
  return placements.map((placement) => {
    const y = above[placement.y]!;
    return { ...placement, y, h: above[placement.y + placement.h]! - y };
  });
}
