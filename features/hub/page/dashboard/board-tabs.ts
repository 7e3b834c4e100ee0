// The numbers of the boards in the bar: a click shows one, and its menu copies it, removes it or sets its look.

import { translate } from '#base/page/i18n.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { showUndoToast } from '#vault/page/undo-toast.ts';
import { withOverrides } from '../../common/dashboard/appearance.ts';
import {
  type Board,
  type DashboardLayout,
  withNewBoard,
  withoutBoard,
} from '../../common/dashboard/layout.ts';
import { type LayoutStore, newBoardId } from './layout-store.ts';
import { readDashboardAppearance, writeDashboardAppearance } from './look/store.ts';
import { boardLabel, tabsHtml } from './markup.ts';

export interface BoardTabsOptions {
  store: LayoutStore;
  /** Keeps the boards as they are now, and shows the active one. */
  show(changed: DashboardLayout): void;
  /** Of the board that is shown. */
  openSettings(): void;
}

export function createBoardTabs(
  tabs: HTMLElement,
  { store, show, openSettings }: BoardTabsOptions,
) {
  const indexOf = (board: Board) => store.layout.tabs.indexOf(board);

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
    const at = indexOf(board);
    const name = boardLabel(board, at);
    const appearance = readDashboardAppearance();
    const own = appearance.boards[board.id];
    if (own) writeDashboardAppearance(withOverrides(appearance, board.id));
    show(withoutBoard(store.layout, board.id));
    showUndoToast({
      message: translate('dashgrid.board.removed', { name }),
      async undo() {
        if (own) {
          writeDashboardAppearance(withOverrides(readDashboardAppearance(), board.id, own));
        }
        show(withNewBoard(store.layout, board, at));
      },
    });
  }

  async function openMenu(pill: HTMLElement): Promise<void> {
    const board = store.layout.tabs.find(({ id }) => id === pill.dataset.tab);
    const { openBoardMenu } = await import('./board-menu.ts');
    if (!board || !tabs.isConnected) return;
    openBoardMenu(pill, tabs.closest<HTMLElement>('.dash-root')!, {
      label: boardLabel(board, indexOf(board)),
      canRemove: store.layout.tabs.length > 1,
      duplicate: () => duplicate(board),
      remove: () => remove(board),
      settings() {
        switchTo(board.id);
        openSettings();
      },
    });
  }

  const pillAt = ({ target }: Event) => (target as Element).closest<HTMLElement>('[data-tab]');

  tabs.addEventListener('click', (event) => {
    const pill = pillAt(event);
    if (pill) switchTo(pill.dataset.tab!);
    else if ((event.target as Element).closest('[data-act="new-tab"]')) {
      show(withNewBoard(store.layout, { id: newBoardId(), name: '', widgets: [] }));
    }
  });
  tabs.addEventListener('contextmenu', (event) => {
    const pill = pillAt(event);
    if (!pill) return;
    event.preventDefault();
    void openMenu(pill);
  });
  tabs.addEventListener('keydown', (event) => {
    const pill = pillAt(event);
    const { key, shiftKey } = event;
    if (!pill || !(key === 'ContextMenu' || (key === 'F10' && shiftKey))) return;
    event.preventDefault();
    void openMenu(pill);
  });

  return {
    switchTo,
    draw: () => redrawMarkup(tabs, tabsHtml(store.layout.tabs, store.board.id)),
  };
}
