// The cards of the board that is shown, drawn where they lie on a page as wide as it is now.

import { translate } from '#base/page/i18n.ts';
import { appearanceOfBoard } from '../../common/dashboard/appearance.ts';
import { foldEmptyRows } from '../../common/dashboard/folding.ts';
import {
  type CanvasSize,
  canvasHeight,
  canvasWidth,
  cellToPixels,
  rowHeightOf,
} from '../../common/dashboard/geometry.ts';
import type { Arrangement } from '../../common/dashboard/layout.ts';
import { inLanes, lanesFor } from '../../common/dashboard/narrow.ts';
import type { HubOptions } from '../options.ts';
import { placeElement } from './arrange.ts';
import { rowsOfEmptyCards } from './empty-cards.ts';
import type { LayoutStore } from './layout-store.ts';
import { readDashboardAppearance } from './look/store.ts';
import { createCardElement, nameCard } from './markup.ts';
import { createMountedCards } from './mounted-cards.ts';

export interface BoardCanvasOptions {
  store: LayoutStore;
  host: HubOptions;
  /** Stands above the cards, and may come, grow and go. */
  above: HTMLElement;
  isArranging(): boolean;
}

/** Shows nothing before the first `draw`; from then on it follows the width of the page by itself. */
export function createBoardCanvas(
  canvas: HTMLElement,
  { store, host, above, isArranging }: BoardCanvasOptions,
) {
  const page = canvas.closest<HTMLElement>('.vault-hub')!;
  const cards = createMountedCards(host);
  let arrangement: Arrangement | undefined;
  /** The cards come in one after the other when a board shows for the first time. */
  let isEntering = true;
  /** How much room they needed when somebody last looked. */
  let emptyCards = '';

  const elements = () => [...canvas.querySelectorAll<HTMLElement>('.dash-card')];
  const elementOf = (id: string) => elements().find((card) => card.dataset.widget === id);

  function arranged(): Arrangement {
    const { board } = store;
    const lanes = lanesFor(board.widgets, canvasWidth(canvas.clientWidth));
    if (arrangement?.board !== board || arrangement.lanes !== lanes) {
      const widgets = lanes ? inLanes(board.widgets, lanes, board.narrow?.[lanes]) : board.widgets;
      arrangement = { board, lanes, widgets };
    }
    return arrangement;
  }

  const isFittedToPage = () =>
    appearanceOfBoard(readDashboardAppearance(), store.board.id).layout.fitToPage;

  function size(): CanvasSize {
    const { lanes, widgets } = arranged();
    const isFitted = isFittedToPage() && !lanes; // cards below one another need to scroll
    const top = isFitted ? canvas.getBoundingClientRect().top + page.scrollTop : 0;
    const rowHeight = rowHeightOf(isFitted, widgets, top, page.getBoundingClientRect().bottom);
    return { width: canvasWidth(canvas.clientWidth), rowHeight };
  }

  /** Whoever arranged a board finds it again as they left it. */
  function isFolding(): boolean {
    const { board, lanes } = arranged();
    const isArranged = lanes && board.narrow?.[lanes];
    return !isArranged && !isArranging() && !isFittedToPage();
  }

  function draw(): void {
    const { widgets } = arranged();
    const ids = new Set(widgets.map(({ id }) => id));
    cards.unmount(ids);
    for (const card of elements()) if (!ids.has(card.dataset.widget!)) card.remove();
    // Asked after the cards have changed, the page would be laid out once more to tell.
    const [canvasSize, folds] = [size(), isFolding()];
    for (const [index, placement] of widgets.entries()) {
      const { width } = cellToPixels(placement, canvasSize);
      let card = elementOf(placement.id);
      if (!card) {
        card = createCardElement(placement.id);
        card.classList.toggle('dash-enter', isEntering);
        card.style.setProperty('--dash-i', String(index));
        placeElement(card, cellToPixels(placement, canvasSize)); // it does not come flying
        canvas.append(card);
      }
      card.style.width = `${Math.round(width)}px`;
      if (!cards.has(placement.id)) cards.mount(placement.id, bodyOf(card));
    }
    isEntering = false;
    const emptyRows = folds
      ? rowsOfEmptyCards(canvas, store.cardsAsGiven)
      : new Map<string, number>();
    const shown = foldEmptyRows(widgets, emptyRows);
    for (const placement of shown) {
      placeElement(elementOf(placement.id)!, cellToPixels(placement, canvasSize));
    }
    canvas.style.height = `${canvasHeight(shown, canvasSize.rowHeight)}px`;
    canvas.style.setProperty('--dash-row', `${canvasSize.rowHeight}px`);
    canvas.classList.toggle('is-empty', widgets.length === 0);
    canvas.dataset.empty = widgets.length === 0 ? translate('dashgrid.empty') : '';
  }

  /** Whoever opens a panel beside the page goes on to see the cards that they looked at. */
  function followSize(): void {
    if (!arrangement) return; // the first cards are still to come
    const { top } = page.getBoundingClientRect();
    const topOf = (card: Element) => card.getBoundingClientRect().top;
    const looked = (page.scrollTop > 0 ? elements() : [])
      .filter((card) => topOf(card) >= top)
      .sort((a, b) => topOf(a) - topOf(b))
      .at(0);
    const before = looked ? topOf(looked) : 0;
    draw();
    if (looked) page.scrollTop += topOf(looked) - before;
  }

  /** Cards that have something to say now, or nothing any more, need another height. */
  function followContent(): void {
    if (!isFolding()) return;
    const now = [...rowsOfEmptyCards(canvas, store.cardsAsGiven)].join(' ');
    if (now !== emptyCards) draw();
    emptyCards = now;
  }

  const sizes = new ResizeObserver(followSize);
  for (const element of [canvas, page, above]) sizes.observe(element);
  const contents = new MutationObserver(followContent);
  contents.observe(canvas, { childList: true, subtree: true });

  return {
    arranged,
    size,
    elementOf,
    draw,
    /** Another board comes next. */
    clear(): void {
      cards.unmount();
      for (const card of elements()) card.remove();
      isEntering = true;
    },
    /** In the language of now. */
    relocalize(): void {
      elements().forEach(nameCard);
      cards.redraw((id) => bodyOf(elementOf(id)!));
    },
    watch: cards.watch,
    destroy(): void {
      cards.destroy();
      sizes.disconnect();
      contents.disconnect();
    },
  };
}

function bodyOf(card: HTMLElement): HTMLElement {
  return card.querySelector<HTMLElement>('.dash-card-body')!;
}
