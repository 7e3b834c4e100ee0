// The boards of the home page: a bar above, the cards of one board below, and the means to arrange them.

import './dashboard.css';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { isCreatedToday, UNIVERSE_FILE } from '#vault/common/universe-manifest.ts';
import { showUndoToast } from '#vault/page/undo-toast.ts';
import { appearanceOfBoard } from '../../common/dashboard/appearance.ts';
import { withBoard, withCardSetting } from '../../common/dashboard/layout.ts';
import {
  firstFreeSlot,
  MAX_WIDGETS_PER_BOARD,
  placeMovedWidget,
  type WidgetPlacement,
} from '../../common/dashboard/placement.ts';
import { baseWidgetId, findWidget, nextInstanceId, widgetDisplayLabel } from '../cards/index.ts';
import { paintGreeting } from '../head.ts';
import type { HubOptions } from '../options.ts';
import { createMoves, revealCard } from './arrange.ts';
import { createBoardCanvas } from './board-canvas.ts';
import { createBoardTabs } from './board-tabs.ts';
import { showPendingDocuments } from './documents.ts';
import { openLayoutStore } from './layout-store.ts';
import { applyAppearance, markFirstDay } from './look/apply.ts';
import { applyBackground } from './look/background.ts';
import { followMovedImages, readDashboardAppearance } from './look/store.ts';
import { boardLabel, createDashboardRoot, QUICK_ACTIONS } from './markup.ts';

export type DashboardGrid = ReturnType<typeof createDashboardGrid>;

/** Stands at the beginning of `slot` until it is destroyed. */
export function createDashboardGrid(slot: HTMLElement, host: HubOptions) {
  const root = createDashboardRoot(host);
  const part = (name: string) => root.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const picker = part('picker');
  const arrange = root.querySelector<HTMLElement>('.dash-arrange')!;
  const hub = slot.closest<HTMLElement>('.vault-hub')!;
  const background = part('bg');
  hub.prepend(background); // behind the whole page
  slot.prepend(root);

  const store = openLayoutStore();
  let isOver = false;
  let isWatched = false;
  let isArranging = false;
  const canvas = createBoardCanvas(part('canvas'), {
    store,
    host,
    above: part('first-value'),
    isArranging: () => isArranging,
  });
  const moves = createMoves({
    canvas: part('canvas'),
    ghost: root.querySelector<HTMLElement>('.dash-ghost')!,
    size: canvas.size,
    isArranging: () => isArranging,
    isWatched: () => isWatched,
    arranged: canvas.arranged,
    place(widgets, lanes) {
      store.place(widgets, lanes);
      repaint();
    },
  });
  const tabs = createBoardTabs(part('tabs'), {
    store,
    show,
    openSettings: () => void openSettings(),
  });

  function dress(): void {
    const { id } = store.board;
    const look = appearanceOfBoard(readDashboardAppearance(), id);
    applyAppearance(root, hub, look);
    paintGreeting(hub);
    void applyBackground(background, look.background);
  }

  function repaint(): void {
    tabs.draw();
    dress();
    canvas.draw();
    root.classList.toggle('dash-arranging', isArranging);
    const label = translate(`dashgrid.arrange.${isArranging ? 'done' : 'start'}`);
    Object.assign(arrange, { textContent: label, title: label, ariaPressed: String(isArranging) });
    arrange.classList.toggle('btn-primary', isArranging);
    arrange.classList.toggle('btn-secondary', !isArranging);
    if (!picker.hidden) void openPicker();
  }

  function setArrange(on: boolean): void {
    isArranging = on;
    moves.forget();
    if (on)
      void import('./picker.ts'); // asked for next
    else closePicker();
    repaint();
  }

  function show(changed: typeof store.layout): void {
    canvas.clear();
    moves.forget();
    store.change(changed);
    repaint();
    eventBus.emit('dashboard:switch', { id: store.board.id });
  }

  async function openSettings(): Promise<void> {
    const { openDashboardSettings } = await import('./look/settings.ts');
    if (isOver) return;
    const { board } = store;
    openDashboardSettings({
      root,
      boardId: board.id,
      boardLabel: boardLabel(board, store.layout.tabs.indexOf(board)),
      onChange: repaint,
    });
  }

  // Cards.

  /** Since the catalogue was opened. */
  let lastAdded: string | undefined;

  /** Draws it anew where it is open. */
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
    const next = (lastAdded && canvas.elementOf(lastAdded)) || opener;
    if (hadFocus) next?.focus({ preventScroll: true });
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
    revealCard(canvas.elementOf(id)!);
    lastAdded = id;
  }

  function removeCard(id: string): void {
    const { id: boardId, widgets } = store.board;
    const at = widgets.findIndex((widget) => widget.id === id);
    const removed = widgets[at]!;
    moves.forget(); // this is taken back first
    store.place(widgets.filter((widget) => widget.id !== id));
    repaint();
    const next = store.board.widgets[Math.min(at, store.board.widgets.length - 1)];
    (next ? canvas.elementOf(next.id) : arrange)?.focus({ preventScroll: true });
    showUndoToast({
      message: translate('dashgrid.card.removed', { name: widgetDisplayLabel(id) }),
      undo: async () => giveBack(removed, boardId),
    });
  }

  /** With its settings, where it was. */
  function giveBack(card: WidgetPlacement, boardId: string): void {
    tabs.switchTo(boardId);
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
    const restored = canvas.elementOf(back.id)!;
    revealCard(restored);
    restored.focus({ preventScroll: true });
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
        store.change(withBoard(store.layout, withCardSetting(board, id, key, value)));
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
    configure: (button, id) => void configure(id, button),
    remove: (_button, id) => removeCard(id),
    help(_button, id) {
      eventBus.emit('toast:info', { message: translate(`${findWidget(id)!.textKey}.help`) });
    },
  };

  root.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-act]');
    if (!button || button.closest('.dash-card-body')) return;
    const act = button.dataset.act!;
    if (act.startsWith('qa:')) QUICK_ACTIONS[act.slice(3)]?.run(host)?.();
    else actions[act]?.(button, button.closest<HTMLElement>('.dash-card')?.dataset.widget ?? '');
  });
  root.addEventListener('keydown', (event) => {
    const { key, target } = event;
    const isLetter = key.length === 1 && key !== ' ' && !event.ctrlKey && !event.metaKey;
    if (isLetter && !event.altKey && (target as Element).matches('.dash-search')) {
      event.preventDefault();
      host.openCommandBar?.(key);
    }
  });

  // What goes on around the cards.

  const firstValue = mountFirstValue(part('first-value'), host);
  const subscriptions = [
    registerRelocalizer(() => {
      canvas.relocalize();
      firstValue?.refresh();
      repaint();
    }),
    followMovedImages(dress),
    showPendingDocuments(part('docs'), host, canvas.draw),
    registerOverlay({
      el: root,
      isOpen: () => isArranging && document.body.classList.contains('tx-view-hub'),
      close: () => (picker.hidden ? setArrange(false) : closePicker()),
    }),
  ];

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
    watch(watched: boolean): void {
      isWatched = watched;
      canvas.watch(watched);
    },
    destroy(): void {
      isOver = true;
      store.close();
      canvas.destroy();
      moves.destroy();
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

/** Above the cards, for whoever has not put anything in yet. */
function mountFirstValue(place: HTMLElement, host: HubOptions) {
  if (!host.mountFirstValue) return undefined;
  try {
    place.hidden = false;
    return host.mountFirstValue(place);
  } catch (error) {
    console.error('[dashboard-grid] first-value slot failed to mount', error);
    place.hidden = true;
    place.replaceChildren();
    return undefined;
  }
}
