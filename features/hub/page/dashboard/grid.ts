// The boards of the home page: a bar above, the cards of one board below, and the means to arrange them.

import './dashboard.css';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { isCreatedToday, UNIVERSE_FILE } from '#vault/common/universe-manifest.ts';
import { showUndoToast } from '#vault/page/undo-toast.ts';
import { appearanceOfBoard, withOverrides } from '../../common/dashboard/appearance.ts';
import { foldEmptyRows } from '../../common/dashboard/folding.ts';
import {
  type CanvasSize,
  canvasHeight,
  canvasWidth,
  cellToPixels,
  rowHeightOf,
} from '../../common/dashboard/geometry.ts';
import {
  type Board,
  withBoard,
  withNewBoard,
  withoutBoard,
} from '../../common/dashboard/layout.ts';
import { inLanes, lanesFor } from '../../common/dashboard/narrow.ts';
import {
  firstFreeSlot,
  MAX_WIDGETS_PER_BOARD,
  placeMovedWidget,
  resolvePlacements,
  sanitizeWidgetConfig,
  type WidgetPlacement,
} from '../../common/dashboard/placement.ts';
import { baseWidgetId, findWidget, nextInstanceId, widgetDisplayLabel } from '../cards/index.ts';
import { paintGreeting } from '../head.ts';
import type { HubOptions } from '../options.ts';
import { followArranging, placeElement, revealCard } from './arrange.ts';
import { showPendingDocuments } from './documents.ts';
import { rowsOfEmptyCards } from './empty-cards.ts';
import { newBoardId, openLayoutStore } from './layout-store.ts';
import { applyAppearance, markFirstDay } from './look/apply.ts';
import { applyBackground } from './look/background.ts';
import {
  followMovedImages,
  readDashboardAppearance,
  writeDashboardAppearance,
} from './look/store.ts';
import {
  boardLabel,
  createCardElement,
  createDashboardRoot,
  nameCard,
  QUICK_ACTIONS,
  tabsHtml,
} from './markup.ts';
import { createMountedCards } from './mounted-cards.ts';

export type DashboardGrid = ReturnType<typeof createDashboardGrid>;

/** Stands at the beginning of `slot` until it is destroyed. */
export function createDashboardGrid(slot: HTMLElement, host: HubOptions) {
  const root = createDashboardRoot(host);
  const part = (name: string) => root.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const [tabs, canvas, picker] = [part('tabs'), part('canvas'), part('picker')];
  const ghost = canvas.querySelector<HTMLElement>('.dash-ghost')!;
  const arrange = root.querySelector<HTMLElement>('.dash-arrange')!;
  const hub = slot.closest<HTMLElement>('.vault-hub')!;
  const background = part('bg');
  hub.prepend(background); // behind the whole page
  slot.prepend(root);

  const store = openLayoutStore();
  const cards = createMountedCards(host);
  let isOver = false;
  let isArranging = false;
  /** The cards come in one after the other when a board shows for the first time. */
  let isEntering = true;

  const indexOf = (board: Board) => store.layout.tabs.indexOf(board);
  const labelOf = (board: Board) => boardLabel(board, indexOf(board));
  const elementOf = (id: string) =>
    [...canvas.querySelectorAll<HTMLElement>('.dash-card')].find(
      (card) => card.dataset.widget === id,
    );

  const layoutLook = () => appearanceOfBoard(readDashboardAppearance(), store.board.id).layout;

  interface Arrangement {
    board: Board;
    /** Of a page that is too narrow for the board. */
    lanes: number | undefined;
    widgets: readonly WidgetPlacement[];
  }
  let arrangement: Arrangement | undefined;
  /** How the cards lay before each move, the last one last. */
  let moves: Arrangement[] = [];

  /** How the cards lie on a page as wide as it is now. */
  function arranged(): Arrangement {
    const { board } = store;
    const lanes = lanesFor(board.widgets, canvasWidth(canvas.clientWidth));
    if (arrangement?.board !== board || arrangement.lanes !== lanes) {
      const widgets = lanes ? inLanes(board.widgets, lanes, board.narrow?.[lanes]) : board.widgets;
      arrangement = { board, lanes, widgets };
    }
    return arrangement;
  }

  function size(): CanvasSize {
    const { lanes, widgets } = arranged();
    const isFitted = layoutLook().fitToPage && !lanes; // cards below one another need to scroll
    const top = isFitted ? canvas.getBoundingClientRect().top + hub.scrollTop : 0;
    const rowHeight = rowHeightOf(isFitted, widgets, top, hub.getBoundingClientRect().bottom);
    return { width: canvasWidth(canvas.clientWidth), rowHeight };
  }

  /** Whoever arranged a board finds it again as they left it. */
  function isFolding(): boolean {
    const { board, lanes } = arranged();
    const isArranged = lanes && board.narrow?.[lanes];
    return !isArranged && !isArranging && !layoutLook().fitToPage;
  }

  function layOutCards(): void {
    const { widgets } = arranged();
    const ids = new Set(widgets.map(({ id }) => id));
    cards.unmount(ids);
    for (const card of canvas.querySelectorAll<HTMLElement>('.dash-card')) {
      if (!ids.has(card.dataset.widget!)) card.remove();
    }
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

  function dress(): void {
    const { id } = store.board;
    const look = appearanceOfBoard(readDashboardAppearance(), id);
    applyAppearance(root, hub, look);
    paintGreeting(hub);
    void applyBackground(background, look.background);
  }

  function repaint(): void {
    redrawMarkup(tabs, tabsHtml(store.layout.tabs, store.board.id));
    dress();
    layOutCards();
    root.classList.toggle('dash-arranging', isArranging);
    const label = translate(`dashgrid.arrange.${isArranging ? 'done' : 'start'}`);
    Object.assign(arrange, { textContent: label, title: label, ariaPressed: String(isArranging) });
    arrange.classList.toggle('btn-primary', isArranging);
    arrange.classList.toggle('btn-secondary', !isArranging);
  }

  /** Cards that came since stay, with what their settings say by now. */
  function takeBackMove(): void {
    const { lanes, widgets } = moves.pop()!;
    const now = arranged();
    const placed = now.widgets.map((widget) => {
      const { x, y, w, h } = widgets.find(({ id }) => id === widget.id) ?? widget;
      return { ...widget, x, y, w, h };
    });
    const hasNew = placed.length > widgets.length;
    if (lanes === now.lanes) store.place(hasNew ? resolvePlacements(placed) : placed, lanes);
    repaint();
  }

  function setArrange(on: boolean): void {
    isArranging = on;
    moves = [];
    if (on)
      void import('./picker.ts'); // asked for next
    else closePicker();
    repaint();
  }

  // Boards.

  function show(changed: typeof store.layout): void {
    cards.unmount();
    moves = [];
    for (const card of canvas.querySelectorAll('.dash-card')) card.remove();
    isEntering = true;
    store.change(changed);
    repaint();
    if (!picker.hidden) void openPicker();
    eventBus.emit('dashboard:switch', { id: store.board.id });
  }

  function switchTo(id: string): void {
    const isOther = id !== store.board.id && store.layout.tabs.some((board) => board.id === id);
    if (isOther) show({ ...store.layout, activeId: id });
  }

  function duplicate(source: Board): void {
    const name = source.name && translate('dashgrid.board.copyOf', { name: source.name });
    const copy = { ...source, id: newBoardId(), name };
    const appearance = readDashboardAppearance();
    const own = appearance.boards[source.id];
    if (own) writeDashboardAppearance(withOverrides(appearance, copy.id, own));
    show(withNewBoard(store.layout, copy, indexOf(source) + 1));
  }

  function remove(board: Board): void {
    const [at, label] = [indexOf(board), labelOf(board)];
    const appearance = readDashboardAppearance();
    const own = appearance.boards[board.id];
    if (own) writeDashboardAppearance(withOverrides(appearance, board.id));
    show(withoutBoard(store.layout, board.id));
    showUndoToast({
      message: translate('dashgrid.board.removed', { name: label }),
      async undo() {
        if (own) {
          writeDashboardAppearance(withOverrides(readDashboardAppearance(), board.id, own));
        }
        show(withNewBoard(store.layout, board, at));
      },
    });
  }

  async function openBoardMenu(pill: HTMLElement): Promise<void> {
    const board = store.layout.tabs.find(({ id }) => id === pill.dataset.tab);
    const { openBoardMenu: open } = await import('./board-menu.ts');
    if (!board || isOver) return;
    open(pill, root, {
      label: labelOf(board),
      canRemove: store.layout.tabs.length > 1,
      duplicate: () => duplicate(board),
      remove: () => remove(board),
      settings() {
        switchTo(board.id);
        void openSettings();
      },
    });
  }

  async function openSettings(): Promise<void> {
    const { openDashboardSettings } = await import('./look/settings.ts');
    if (isOver) return;
    const { board } = store;
    openDashboardSettings({
      root,
      boardId: board.id,
      boardLabel: labelOf(board),
      onChange: repaint,
    });
  }

  // Cards.

  /** Since the catalogue was opened. */
  let lastAdded: string | undefined;

  async function openPicker(): Promise<void> {
    const { showPicker } = await import('./picker.ts');
    if (isOver || !isArranging) return;
    showPicker(picker, { taken: store.board.widgets.map(({ id }) => id), add });
  }

  function closePicker(): void {
    const hadFocus = picker.contains(document.activeElement);
    picker.hidden = true;
    document.body.classList.remove('dash-picking');
    const opener = root.querySelector<HTMLElement>('[data-act="add-widget"]');
    // What was just added is moved next.
    if (hadFocus) ((lastAdded && elementOf(lastAdded)) || opener)?.focus({ preventScroll: true });
    lastAdded = undefined;
  }

  function add(kindId: string): void {
    const widget = findWidget(kindId);
    const { widgets } = store.board;
    const taken = widgets.map(({ id }) => id);
    if (!widget || widgets.length >= MAX_WIDGETS_PER_BOARD) return;
    if (taken.includes(kindId) && !widget.multiple) return;
    const [w, h] = widget.size;
    const id = nextInstanceId(kindId, taken);
    store.place([...widgets, { id, ...firstFreeSlot(widgets, w, h), w, h }]);
    repaint();
    revealCard(elementOf(id)!);
    lastAdded = id;
    void openPicker();
  }

  function removeCard(id: string): void {
    const { id: boardId, widgets } = store.board;
    const at = widgets.findIndex((widget) => widget.id === id);
    const removed = widgets[at]!;
    moves = []; // this is taken back first
    store.place(widgets.filter((widget) => widget.id !== id));
    repaint();
    const next = store.board.widgets[Math.min(at, store.board.widgets.length - 1)];
    (next ? elementOf(next.id) : arrange)?.focus({ preventScroll: true });
    if (!picker.hidden) void openPicker();
    showUndoToast({
      message: translate('dashgrid.card.removed', { name: widgetDisplayLabel(id) }),
      undo: async () => giveBack(removed, boardId),
    });
  }

  /** With its settings, where it was. */
  function giveBack(card: WidgetPlacement, boardId: string): void {
    switchTo(boardId);
    const { id, widgets } = store.board;
    const others = widgets.filter((widget) => widget.id !== card.id);
    if (id !== boardId) throw new Error(translate('ipcError.UNDO_NOT_FOUND'));
    if (others.length >= MAX_WIDGETS_PER_BOARD) {
      throw new Error(translate('dashgrid.picker.full', { n: MAX_WIDGETS_PER_BOARD }));
    }
    const hasTwin = others.length < widgets.length && findWidget(card.id)?.multiple;
    const taken = widgets.map((widget) => widget.id);
    const back = hasTwin ? { ...card, id: nextInstanceId(baseWidgetId(card.id), taken) } : card;
    // Written at once: the card reads its settings from there.
    store.change(
      withBoard(store.layout, { ...store.board, widgets: placeMovedWidget(widgets, back) }),
    );
    repaint();
    const restored = elementOf(back.id)!;
    revealCard(restored);
    restored.focus({ preventScroll: true });
    if (!picker.hidden) void openPicker();
  }

  async function configure(id: string, anchor: HTMLElement): Promise<void> {
    const { openWidgetConfig } = await import('./card-config/card-config.ts');
    const boardId = store.board.id;
    const widget = store.board.widgets.find((widget) => widget.id === id);
    if (isOver || !widget) return;
    openWidgetConfig({
      host: root,
      anchor,
      label: widgetDisplayLabel(id),
      nodes: host.nodes,
      fields: findWidget(id)!.config ?? [],
      cfg: widget.cfg ?? {},
      write(key, value) {
        const board = store.layout.tabs.find((board) => board.id === boardId);
        if (!board) return;
        const widgets = board.widgets.map(({ cfg, ...placement }) => {
          const changed =
            placement.id === id ? sanitizeWidgetConfig({ ...cfg, [key]: value }) : cfg;
          return { ...placement, ...(changed && { cfg: changed }) };
        });
        store.change(withBoard(store.layout, { ...board, widgets }));
        eventBus.emit('widget:refresh', { id });
      },
    });
  }

  // What people do.

  const actions: Readonly<Record<string, (button: HTMLElement, cardId: string) => void>> = {
    'toggle-arrange': () => setArrange(!isArranging),
    'add-widget': () => (picker.hidden ? void openPicker() : closePicker()),
    'close-picker': closePicker,
    settings: () => void openSettings(),
    'open-cmdk': () => host.openCommandBar?.(),
    'new-tab': () => show(withNewBoard(store.layout, { id: newBoardId(), name: '', widgets: [] })),
    configure: (button, id) => void configure(id, button),
    remove: (_button, id) => removeCard(id),
    help(_button, id) {
      eventBus.emit('toast:info', { message: translate(`${findWidget(id)!.textKey}.help`) });
    },
  };

  root.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-tab], [data-add], [data-act]');
    if (!button || button.closest('.dash-card-body')) return;
    const { tab, act = '' } = button.dataset;
    if (tab) switchTo(tab);
    else if (act.startsWith('qa:')) QUICK_ACTIONS[act.slice(3)]?.run(host)?.();
    else actions[act]?.(button, button.closest<HTMLElement>('.dash-card')?.dataset.widget ?? '');
  });
  root.addEventListener('contextmenu', (event) => {
    const pill = (event.target as Element).closest<HTMLElement>('[data-tab]');
    if (!pill) return;
    event.preventDefault();
    void openBoardMenu(pill);
  });
  root.addEventListener('keydown', (event) => {
    const { key, target } = event;
    const pill = (target as Element).closest<HTMLElement>('[data-tab]');
    if (pill && (key === 'ContextMenu' || (key === 'F10' && event.shiftKey))) {
      event.preventDefault();
      void openBoardMenu(pill);
    }
    const isLetter = key.length === 1 && key !== ' ' && !event.ctrlKey && !event.metaKey;
    if (isLetter && !event.altKey && (target as Element).matches('.dash-search')) {
      event.preventDefault();
      host.openCommandBar?.(key);
    }
  });
  followArranging({
    canvas,
    ghost,
    size,
    isArranging: () => isArranging,
    widgets: () => arranged().widgets,
    commit(widgets) {
      moves.push(arranged());
      store.place(widgets, arranged().lanes);
      repaint();
    },
  });

  // What goes on beside them.

  const sizes = new ResizeObserver(followSize);
  let emptyCards = '';
  const drawn = new MutationObserver(() => {
    if (!isFolding()) return;
    const now = [...rowsOfEmptyCards(canvas, store.cardsAsGiven)].join(' ');
    if (now !== emptyCards) layOutCards();
    emptyCards = now;
  });
  drawn.observe(canvas, { childList: true, subtree: true });
  for (const element of [canvas, hub]) sizes.observe(element);
  const firstValue = mountFirstValue(part('first-value'));
  const subscriptions = [
    onModKey({ key: 'z', isFree: () => moves.length > 0 && !isTypingTarget() }, takeBackMove),
    registerRelocalizer(() => {
      canvas.querySelectorAll<HTMLElement>('.dash-card').forEach(nameCard);
      cards.redraw((id) => bodyOf(elementOf(id)!));
      firstValue?.refresh();
      repaint();
    }),
    followMovedImages(dress),
    showPendingDocuments(part('docs'), host, layOutCards),
    registerOverlay({
      el: root,
      isOpen: () => isArranging && document.body.classList.contains('tx-view-hub'),
      close: () => (picker.hidden ? setArrange(false) : closePicker()),
    }),
  ];

  /** Whoever opens a panel beside the page goes on to see the cards that they looked at. */
  function followSize(): void {
    if (!arrangement) return; // the first cards are still to come
    const { top } = hub.getBoundingClientRect();
    const topOf = (card: Element) => card.getBoundingClientRect().top;
    const cards = hub.scrollTop > 0 ? [...canvas.querySelectorAll('.dash-card')] : [];
    const looked = cards
      .filter((card) => topOf(card) >= top)
      .sort((a, b) => topOf(a) - topOf(b))
      .at(0);
    const before = looked ? topOf(looked) : 0;
    layOutCards();
    if (looked) hub.scrollTop += topOf(looked) - before;
  }

  function mountFirstValue(place: HTMLElement) {
    if (!host.mountFirstValue) return undefined;
    try {
      place.hidden = false;
      const mounted = host.mountFirstValue(place);
      sizes.observe(place);
      return mounted;
    } catch (error) {
      console.error('[dashboard-grid] first-value slot failed to mount', error);
      place.hidden = true;
      place.replaceChildren();
      return undefined;
    }
  }

  const universe = getOrvane()
    ?.vault?.readSafe?.(UNIVERSE_FILE)
    .catch(() => null); // a folder of notes need not have that file
  if (universe) {
    void universe.then((text) => {
      if (isOver) return;
      if (isCreatedToday(text, new Date())) markFirstDay();
      const preset = store.presetBoard(text);
      if (preset) show(preset);
      else repaint();
    });
  }
  // The first cards are those that the universe was made for.
  if (!universe || !store.isNew) repaint();

  return {
    repaint,
    watch: cards.watch,
    destroy(): void {
      isOver = true;
      store.close();
      cards.destroy();
      sizes.disconnect();
      drawn.disconnect();
      for (const unsubscribe of subscriptions) unsubscribe();
      try {
        firstValue?.destroy();
      } catch (error) {
        console.error('[dashboard-grid] first-value slot failed to unmount', error);
      }
      background.remove();
      root.remove();
    },
  };
}

function bodyOf(card: HTMLElement): HTMLElement {
  return card.querySelector<HTMLElement>('.dash-card-body')!;
}
