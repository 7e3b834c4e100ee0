// The boards of the home page as they are stored: read from whatever is found, and changed as values.

import { isRecord, listOf, recordOf } from '#base/common/records.ts';
import { MAX_LANES } from './narrow.ts';
import {
  MAX_WIDGETS_PER_BOARD,
  normalizePlacement,
  resolvePlacements,
  sanitizeWidgetConfig,
  type WidgetConfig,
  type WidgetPlacement,
} from './placement.ts';

const LAYOUT_VERSION = 2;
/** The first version had cells of twice the size. */
const LEGACY_LAYOUT_SCALE = 2;

export const HOME_BOARD_ID = 'home';

export interface Board {
  id: string;
  /** Empty: the board is called by its number. */
  name: string;
  widgets: readonly WidgetPlacement[];
  /** Cards that cannot be shown: of kinds that this version does not know, or more than a board takes. */
  kept?: readonly WidgetPlacement[];
  /** How they were arranged on a page too narrow for this board, by the number of its lanes. */
  narrow?: Readonly<Record<string, readonly WidgetPlacement[]>>;
}

/** How the cards of a board lie on a page of some width. */
export interface Arrangement {
  board: Board;
  /** Of a page that is too narrow for the board. */
  lanes: number | undefined;
  widgets: readonly WidgetPlacement[];
}

export interface DashboardLayout {
  v: number;
  activeId: string;
  tabs: readonly Board[];
}

export interface LayoutReading {
  isKnown(widgetId: string): boolean;
  newBoardId(): string;
}

/** Null when there is nothing in it that could be shown. */
export function parseDashboardLayout(
  value: unknown,
  { isKnown, newBoardId }: LayoutReading,
): DashboardLayout | null {
  const { v, activeId, tabs } = recordOf(value);
  const scale = v === undefined || v === null || v === 1 ? LEGACY_LAYOUT_SCALE : 1;
  const boards: Board[] = [];
  for (const { id, name, widgets, kept, narrow } of listOf(tabs).filter(isRecord)) {
    const isOwn = typeof id === 'string' && id !== '' && !boards.some((board) => board.id === id);
    boards.push({
      id: isOwn ? id : newBoardId(),
      name: typeof name === 'string' ? name : '',
      ...readWidgets([...listOf(widgets), ...listOf(kept)], scale, isKnown),
      ...readNarrow(narrow),
    });
  }
  if (boards.length === 0) return null;
  const active = boards.find(({ id }) => id === activeId) ?? boards[0]!;
  return { v: LAYOUT_VERSION, activeId: active.id, tabs: boards };
}

function readWidgets(
  stored: readonly unknown[],
  scale: number,
  isKnown: LayoutReading['isKnown'],
): Pick<Board, 'widgets' | 'kept'> {
  const found = new Map<string, WidgetPlacement>();
  for (const entry of stored.filter(isRecord)) {
    const { id, x, y, w, h, cfg } = entry;
    if (typeof id !== 'string' || id === '' || found.has(id)) continue;
    const [left, top, width, height] = [x, y, w, h].map((cell) => Number(cell) * scale);
    const placement = { id, x: left!, y: top!, w: width!, h: height! };
    const readable = normalizePlacement({ ...placement, cfg: cfg as WidgetConfig });
    // Whatever a card says that only another version knows is for that version.
    found.set(
      id,
      isKnown(id)
        ? readable
        : { ...entry, ...readable, ...(isRecord(cfg) && { cfg: cfg as WidgetConfig }) },
    );
  }
  const all = [...found.values()];
  const shown = all.filter(({ id }) => isKnown(id)).slice(0, MAX_WIDGETS_PER_BOARD);
  const kept = all.filter((placement) => !shown.includes(placement));
  return { widgets: resolvePlacements(shown), ...(kept.length > 0 && { kept }) };
}

function readNarrow(stored: unknown): Pick<Board, 'narrow'> {
  const narrow: Record<string, readonly WidgetPlacement[]> = {};
  for (let lanes = 1; lanes <= MAX_LANES; lanes++) {
    const { widgets } = readWidgets(listOf(recordOf(stored)[lanes]), 1, () => true);
    if (widgets.length > 0) narrow[lanes] = widgets;
  }
  return Object.keys(narrow).length > 0 ? { narrow } : {};
}

/** A layout of one board. */
export function homeLayout(widgets: readonly WidgetPlacement[]): DashboardLayout {
  const home = { id: HOME_BOARD_ID, name: '', widgets };
  return { v: LAYOUT_VERSION, activeId: HOME_BOARD_ID, tabs: [home] };
}

export function activeBoard({ tabs, activeId }: DashboardLayout): Board {
  return tabs.find(({ id }) => id === activeId) ?? tabs[0]!;
}

export function withBoard(layout: DashboardLayout, board: Board): DashboardLayout {
  const tabs = layout.tabs.map((other) => (other.id === board.id ? board : other));
  return { ...layout, tabs };
}

export function withCardSetting(board: Board, id: string, key: string, value: string): Board {
  const widgets = board.widgets.map((widget) => {
    const cfg = widget.id === id && sanitizeWidgetConfig({ ...widget.cfg, [key]: value });
    return cfg ? { ...widget, cfg } : widget;
  });
  return { ...board, widgets };
}

/** Shown at once, at `position` or as the last one. */
export function withNewBoard(
  layout: DashboardLayout,
  board: Board,
  position = layout.tabs.length,
): DashboardLayout {
  return { ...layout, activeId: board.id, tabs: layout.tabs.toSpliced(position, 0, board) };
}

/** The last board stays. */
export function withoutBoard(layout: DashboardLayout, id: string): DashboardLayout {
  const tabs = layout.tabs.filter((board) => board.id !== id);
  if (tabs.length === 0) return layout;
  return { ...layout, activeId: layout.activeId === id ? tabs[0]!.id : layout.activeId, tabs };
}

/** What a stored layout says of one card of the board that is shown. */
export function configIn(layout: unknown, widgetId: string): WidgetConfig {
  const { tabs, activeId } = recordOf(layout);
  const boards = listOf(tabs).filter(isRecord);
  const board = boards.find(({ id }) => id === activeId) ?? boards[0];
  const widget = listOf(board?.widgets)
    .map(recordOf)
    .find(({ id }) => id === widgetId);
  return sanitizeWidgetConfig(widget?.cfg) ?? {};
}
