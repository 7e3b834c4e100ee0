// A long list of rows of one height, of which only those near the view exist.

import { arrangeChildren } from '#base/ui/arrange-children.ts';

export interface RowListOptions<Row> {
  dom: HTMLElement;
  /** What scrolls the list, perhaps with other things above it. */
  scroller: HTMLElement;
  keyOf(row: Row): string;
  /** Gives the row's element: the one it has, if that still fits. */
  draw(row: Row, element: HTMLElement | undefined): HTMLElement;
  /** The rows that exist changed. */
  onDrawn?(): void;
}

/** So many rows are simply there. */
const MOST_ROWS = 400;
/** Rows beyond the view on each side; the view moves by less between two frames. */
const MARGIN = 40;
/** New rows come in blocks, not with each line that scrolls by. */
const BLOCK = 20;

export function createRowList<Row>(options: RowListOptions<Row>) {
  const { dom, scroller, keyOf, draw, onDrawn } = options;
  let rows: readonly Row[] = [];
  let elements = new Map<string, HTMLElement>();
  let rowHeight = 28;
  let [from, to] = [0, 0];

  const follow = () => {
    const heightBefore = rowHeight;
    const range = neededRange();
    if (range[0] !== from || range[1] !== to || rowHeight !== heightBefore) update();
  };
  scroller.addEventListener('scroll', follow, { passive: true });
  // Another density gives all rows another height.
  const observer = new ResizeObserver(follow);
  observer.observe(scroller);
  observer.observe(dom);

  return {
    show(next: readonly Row[]): void {
      rows = next;
      update();
      follow(); // a shorter list may have moved the view
    },
    /** Whether that many rows would all exist. */
    fits: (count: number): boolean => count <= MOST_ROWS,
    elementOf: (key: string): HTMLElement | undefined => elements.get(key),
    /** Scrolls no further than needed; answers the row's element. */
    reveal(key: string): HTMLElement | undefined {
      const at = rows.findIndex((row) => keyOf(row) === key);
      if (at === -1) return undefined;
      if (!elements.has(key)) {
        const top = listTop() + at * rowHeight;
        scroller.scrollTop = top - (scroller.clientHeight - rowHeight) / 2;
        update();
      }
      const element = elements.get(key);
      element?.scrollIntoView({ block: 'nearest' });
      return element;
    },
    destroy(): void {
      scroller.removeEventListener('scroll', follow);
      observer.disconnect();
    },
  };

  function update(): void {
    [from, to] = neededRange();
    elements = new Map(
      rows.slice(from, to).map((row) => {
        const key = keyOf(row);
        return [key, draw(row, elements.get(key))];
      }),
    );
    const hadFocus = dom.contains(document.activeElement);
    arrangeChildren(dom, [...elements.values()]);
    // The row that had it left the view: the keyboard stays with the list.
    if (hadFocus && !dom.contains(document.activeElement)) scroller.focus({ preventScroll: true });
    dom.style.paddingBlock = `${from * rowHeight}px ${(rows.length - to) * rowHeight}px`;
    onDrawn?.();
  }

  function neededRange(): [from: number, to: number] {
    if (rows.length <= MOST_ROWS) return [0, rows.length];
    const height = elements.values().next().value?.offsetHeight;
    if (height) rowHeight = height;
    const first = (scroller.scrollTop - listTop()) / rowHeight;
    const count = scroller.clientHeight / rowHeight;
    const start = Math.floor((first - MARGIN) / BLOCK) * BLOCK;
    const end = Math.ceil((first + count + MARGIN) / BLOCK) * BLOCK;
    const within = (at: number) => Math.min(Math.max(at, 0), rows.length);
    return [within(start), within(end)];
  }

  /** How far below the start of what scrolls the list begins. */
  function listTop(): number {
    const { top } = dom.getBoundingClientRect();
    return top - scroller.getBoundingClientRect().top + scroller.scrollTop;
  }
}
