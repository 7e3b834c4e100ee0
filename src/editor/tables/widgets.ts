// Shows every table as a grid, except the one whose Markdown the user asked for.

import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Extension, Prec, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, keymap, WidgetType } from '@codemirror/view';
import { showRawTable, tableSyncAnnotation } from '../state.ts';
import { type CellPlace, toggleMark } from './cells.ts';
import { createTableGrid, gridOf } from './grid.ts';
import type { TableModel } from './model.ts';
import { type FoundTable, findTables } from './place.ts';

/**
 * Pixels, used for the height guess of grids that are not drawn yet.
 */
const ROW_HEIGHT = 35;

/**
 * What the field keeps from one transaction to the next. `found` holds all tables, also the raw
 * one, so a mere cursor move builds the decorations again without searching the text.
 */
interface Tables {
  found: readonly FoundTable[];
  /** Where the table begins that shows as Markdown. */
  raw: number | null;
  decorations: DecorationSet;
}

export const tableWidgets = StateField.define<Tables>({
  create: (state) => showTables(state, findTables(state), null),
  update(tables, transaction) {
    const { changes, docChanged, effects, selection, startState, state } = transaction;
    const asked = effects.findLast((effect) => effect.is(showRawTable));
    // Without a new request the raw start moves with the text. The -1 keeps it in front of text
    // inserted exactly there.
    let raw = asked?.value ?? (tables.raw === null ? null : changes.mapPos(tables.raw, -1));
    // The parser may get further without any edit, and tables can turn up then.
    const isParsed = syntaxTree(startState) !== syntaxTree(state);
    if (!docChanged && !selection && !asked && !isParsed) return tables;
    const found = docChanged || isParsed ? findTables(state) : tables.found;
    const isTyped = transaction.isUserEvent('input') || transaction.isUserEvent('delete');
    // Typing or deleting inside a table's Markdown keeps it raw; otherwise it would turn into a
    // grid under the cursor. Changes that carry `tableSyncAnnotation` are left out.
    if (docChanged && isTyped && !transaction.annotation(tableSyncAnnotation)) {
      raw = found.find(holds(state.selection.main.head))?.from ?? raw;
    }
    return showTables(state, found, raw);
  },
  // Block decorations have to come from state, not from a view plugin, as they change the vertical
  // layout. The same set is atomic, so the cursor steps over hidden Markdown as one unit.
  provide: (field) => [
    EditorView.decorations.from(field, ({ decorations }) => decorations),
    EditorView.atomicRanges.of((view) => view.state.field(field).decorations),
  ],
});

/** Goes from the text into the grid above or below. */
export const tableArrowKeys: Extension = Prec.high(
  keymap.of([
    { key: 'ArrowDown', run: (view) => enterTable(view, 1) },
    { key: 'ArrowUp', run: (view) => enterTable(view, -1) },
  ]),
);

/** Row -2 is the last one. False when no grid is drawn for the table that starts at `tableFrom`. */
export function focusTableCell(view: EditorView, tableFrom: number, place: CellPlace): boolean {
  const drawn = [...view.contentDOM.querySelectorAll('.cm-table-widget')];
  const dom = drawn.find((dom) => view.posAtDOM(dom) === tableFrom);
  return dom !== undefined && gridOf(dom)?.focus(place) === true;
}

/** Marks text of the cell that has the focus, as `toggleMark` says. False when no cell has it. */
export function toggleCellMark({ dom }: EditorView, mark: string): boolean {
  const cell = document.activeElement;
  const grid = cell?.closest('.cm-table-widget');
  if (!(cell instanceof HTMLElement) || !grid || !dom.contains(grid)) return false;
  toggleMark(cell, mark);
  const drawn = gridOf(grid);
  // Read after the toggle, so that what is written has the new mark.
  drawn?.write(drawn.read());
  return true;
}

function showTables(state: EditorState, found: readonly FoundTable[], raw: number | null): Tables {
  const { from, to } = state.selection.main;
  const shown = raw === null ? undefined : found.find(holds(raw));
  // The table stays raw while the selection touches it, borders included: for one at 20 to 60, a
  // cursor at 60 keeps it and 61 ends it. `raw` then becomes null, so coming back finds the grid.
  const isShown = shown !== undefined && from <= shown.to && to >= shown.from;
  const grids = found
    .filter((table) => !isShown || table !== shown)
    .map(({ from, to, text, model }) =>
      Decoration.replace({ widget: new GridWidget(text, model), block: true }).range(from, to),
    );
  return { found, raw: isShown ? shown.from : null, decorations: Decoration.set(grids) };
}

function holds(position: number) {
  return ({ from, to }: FoundTable) => from <= position && position <= to;
}

function enterTable(view: EditorView, side: -1 | 1): boolean {
  const { doc, selection } = view.state;
  const { empty, head } = selection.main;
  if (!empty) return false;
  const line = doc.lineAt(head);
  const isAtEdge = head === (side === 1 ? line.to : line.from);
  const hasNext = side === 1 ? line.number < doc.lines : line.number > 1;
  // From the end of the line above a table, one step further is its start: with the cursor at 19
  // and a table from 20, ArrowDown probes 20. ArrowUp mirrors this with the table's end. Elsewhere
  // in a line the probe is the cursor itself, and the key usually keeps its normal effect.
  const probe = isAtEdge && hasNext ? head + side : head;
  const table = view.state
    .field(tableWidgets)
    .found.find(({ from, to }) => probe === (side === 1 ? from : to));
  return (
    table !== undefined && focusTableCell(view, table.from, { row: side === 1 ? -1 : -2, col: 0 })
  );
}

class GridWidget extends WidgetType {
  readonly text: string;
  readonly model: TableModel;

  constructor(text: string, model: TableModel) {
    super();
    this.text = text;
    this.model = model;
  }

  /**
   * Equal text means an equal grid, so CodeMirror keeps the element it has.
   */
  override eq(other: GridWidget): boolean {
    return this.text === other.text;
  }

  override get estimatedHeight(): number {
    // Three rows give (3 + 1) * 35 + 24 = 164.
    return (this.model.rows.length + 1) * ROW_HEIGHT + 24;
  }

  override toDOM(view: EditorView): HTMLElement {
    return createTableGrid(view, this.model).dom;
  }

  override updateDOM(dom: HTMLElement): boolean {
    const grid = gridOf(dom);
    grid?.update(this.model);
    return grid !== undefined;
  }

  /**
   * The editor leaves events inside the grid to the grid.
   */
  override ignoreEvent(): boolean {
    return true;
  }
}
