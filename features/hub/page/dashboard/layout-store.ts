// The boards in memory and in storage. Moving cards writes once things are quiet, at the latest when the
// window closes.

import { createDelay } from '#base/page/delay.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { onPageEvent, type PageEvents } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import { readUniverseManifest } from '#vault/common/universe-manifest.ts';
import {
  activeBoard,
  type Board,
  type DashboardLayout,
  homeLayout,
  parseDashboardLayout,
  withBoard,
} from '../../common/dashboard/layout.ts';
import { presetLayout } from '../../common/dashboard/modules.ts';
import type { WidgetPlacement } from '../../common/dashboard/placement.ts';
import { findWidget } from '../cards/index.ts';

const SAVE_DELAY_MS = 350;
/** Of fields whose value is a path in the vault. */
const PATH_KINDS = ['note', 'folder', 'media'];

const DEFAULT_WIDGETS: readonly WidgetPlacement[] = [
  { id: 'resurface', x: 0, y: 0, w: 14, h: 8 },
  { id: 'flashcards', x: 14, y: 0, w: 10, h: 8 },
  { id: 'tensions', x: 0, y: 8, w: 24, h: 6 },
  { id: 'objectives', x: 0, y: 14, w: 24, h: 7 },
];

let boards = 0;

export function newBoardId(): string {
  return `d${Date.now().toString(36)}${(++boards).toString(36)}`;
}

export type LayoutStore = ReturnType<typeof openLayoutStore>;

export function openLayoutStore() {
  const stored = readStoredJson<unknown>('DASHBOARD_LAYOUT', null);
  const isKnown = (id: string) => findWidget(id) !== undefined;
  let layout = parseDashboardLayout(stored, { isKnown, newBoardId }) ?? homeLayout(DEFAULT_WIDGETS);
  let isWaiting = false;
  let given = DEFAULT_WIDGETS;

  const delay = createDelay(SAVE_DELAY_MS, save);
  for (const event of ['beforeunload', 'pagehide']) window.addEventListener(event, flush);
  const unsubscribe = onPageEvent('orvane:note-renamed', followMove);

  function save(): void {
    delay.stop();
    isWaiting = false;
    writeStoredJson('DASHBOARD_LAYOUT', layout);
  }

  /** Cards go on to show their note, folder or picture, wherever it moves. */
  function followMove({ oldPath, newPath }: PageEvents['orvane:note-renamed']): void {
    const moved: string[] = [];
    const tabs = layout.tabs.map((board) => ({
      ...board,
      widgets: board.widgets.map((widget) => {
        const paths = (findWidget(widget.id)?.config ?? []).flatMap(({ key, kind }) => {
          const path = PATH_KINDS.includes(kind) ? widget.cfg?.[key] : undefined;
          const now = path && rebasePath(path, oldPath, newPath);
          return now ? [[key, now]] : [];
        });
        if (paths.length === 0) return widget;
        moved.push(widget.id);
        return { ...widget, cfg: { ...widget.cfg, ...Object.fromEntries(paths) } };
      }),
    }));
    if (moved.length === 0) return;
    layout = { ...layout, tabs };
    save();
    for (const id of moved) eventBus.emit('widget:refresh', { id });
  }

  function flush(): void {
    if (isWaiting) save();
  }

  return {
    get layout(): DashboardLayout {
      return layout;
    },
    get board(): Board {
      return activeBoard(layout);
    },
    /** Written at once. */
    change(changed: DashboardLayout): void {
      layout = changed;
      save();
    },
    /** The cards of the board that is shown, or where they lie in so many lanes; written a moment later. */
    place(widgets: readonly WidgetPlacement[], lanes?: number): void {
      const board = activeBoard(layout);
      const places = widgets.map(({ id, x, y, w, h }) => ({ id, x, y, w, h }));
      layout = withBoard(layout, {
        ...board,
        ...(lanes ? { narrow: { ...board.narrow, [lanes]: places } } : { widgets }),
      });
      isWaiting = true;
      delay.start();
    },
    /** Nothing was stored yet that could be read. */
    isNew: stored === null,
    /** The cards with which the board began, as long as all that are left lie as they did. */
    get cardsAsGiven(): ReadonlySet<string> {
      const { widgets } = activeBoard(layout);
      const left = given.filter(({ id }) => widgets.some((widget) => widget.id === id));
      const isUntouched = left.every((first) =>
        widgets.some(({ id, x, y, w, h }) => {
          const isSame = x === first.x && y === first.y && w === first.w && h === first.h;
          return id === first.id && isSame;
        }),
      );
      return new Set(isUntouched ? left.map(({ id }) => id) : []);
    },
    /** The board for which the universe was made; undefined where there are boards already. */
    presetBoard(universeFile: string | null): DashboardLayout | undefined {
      const preset = readUniverseManifest(universeFile);
      const hasBoards = isWaiting || readStoredJson<unknown>('DASHBOARD_LAYOUT', null) !== null;
      const widgets = preset ? presetLayout(preset.presetId, preset.modules, isKnown) : [];
      if (widgets.length === 0) return undefined;
      given = widgets;
      return hasBoards ? undefined : homeLayout(widgets);
    },
    close(): void {
      flush();
      unsubscribe();
      for (const event of ['beforeunload', 'pagehide']) window.removeEventListener(event, flush);
    },
  };
}
