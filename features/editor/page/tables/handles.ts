// What a table offers beside its cells: another column, another row, its Markdown.

import { translate } from '#base/page/i18n.ts';
import { onPointerDrag } from '../pointer-drag.ts';
import { showRawTable } from '../state.ts';
import type { TableGrid } from './cells.ts';
import {
  addTableColumn,
  addTableRow,
  removeLastTableColumn,
  removeLastTableRow,
  type TableModel,
} from './model.ts';

/** Pixels of travel for each column or row. */
const TABLE_COLUMN_STEP = 90;
const TABLE_ROW_STEP = 30;
/** Pixels that a click may wander. */
const CLICK_SLACK = 4;

export function tableHandles(grid: TableGrid): HTMLElement[] {
  const columns = growHandle(grid, {
    axis: 'clientX',
    step: TABLE_COLUMN_STEP,
    more: addTableColumn,
    less: removeLastTableColumn,
  });
  columns.className = 'cm-table-addcol';
  columns.title = translate('editor.table.addColumn');
  const rows = growHandle(grid, {
    axis: 'clientY',
    step: TABLE_ROW_STEP,
    more: addTableRow,
    less: removeLastTableRow,
  });
  rows.className = 'cm-table-addrow';
  rows.title = translate('editor.table.row');
  return [columns, rows, markdownButton(grid)];
}

interface Growth {
  axis: 'clientX' | 'clientY';
  step: number;
  more(model: TableModel): TableModel;
  /** Null when there is nothing more to take away. */
  less(model: TableModel): TableModel | null;
}

/** A click adds one; dragging adds as many as there is way, and takes them back again. */
function growHandle(grid: TableGrid, { axis, step, more, less }: Growth): HTMLElement {
  const handle = document.createElement('div');
  handle.textContent = '+';
  /** False when the table cannot change so. */
  const apply = (change: Growth['less']) => {
    const model = grid.read();
    const next = model && change(model);
    grid.write(next);
    return next !== null;
  };
  onPointerDrag(handle, (press) => {
    let applied = 0;
    let hasMoved = false;
    return {
      onMove(event) {
        if (!grid.dom.isConnected) return;
        const travel = event[axis] - press[axis];
        if (Math.abs(travel) > CLICK_SLACK) hasMoved = true;
        const wanted = Math.trunc(travel / step);
        for (; applied < wanted; applied++) apply(more);
        for (; applied > wanted && apply(less); applied--);
      },
      onEnd(isCancelled) {
        if (!hasMoved && !isCancelled) apply(more);
      },
    };
  });
  return handle;
}

function markdownButton({ dom, view }: TableGrid): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'cm-table-md';
  button.textContent = '‹/›';
  button.title = translate('editor.table.markdown');
  const show = (event: Event) => {
    event.preventDefault();
    const from = view.posAtDOM(dom);
    view.dispatch({ selection: { anchor: from }, effects: showRawTable.of(from) });
    view.focus();
  };
  button.addEventListener('mousedown', show);
  button.addEventListener('click', show); // by keyboard
  return button;
}
