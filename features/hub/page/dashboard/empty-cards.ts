// How much room the cards without data need for what they say instead.

import { rowsFor } from '../../common/dashboard/geometry.ts';

/** By card, for those in `asked`. */
export function rowsOfEmptyCards(
  canvas: HTMLElement,
  asked: ReadonlySet<string>,
): Map<string, number> {
  const rows = new Map<string, number>();
  for (const empty of canvas.querySelectorAll<HTMLElement>('.dash-w-empty:only-child')) {
    const card = empty.closest<HTMLElement>('.dash-card')!;
    if (!asked.has(card.dataset.widget!)) continue;
    // Of the body, since a text that does not fit stands over its edge.
    const body = empty.closest('.dash-card-body')!;
    const around = card.offsetHeight - body.clientHeight;
    const gap = Number.parseFloat(getComputedStyle(empty).rowGap) || 0;
    const parts = [...empty.children] as HTMLElement[];
    // A shape that had no room is asked how much it would take.
    const heightOf = (part: HTMLElement) => Math.max(part.offsetHeight, part.scrollHeight);
    const said = parts.reduce((sum, part) => sum + heightOf(part) + gap, -gap);
    rows.set(card.dataset.widget!, rowsFor(around + said));
  }
  return rows;
}
