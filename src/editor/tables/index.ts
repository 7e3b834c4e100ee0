// Tables as grids. There are none yet: tables show as Markdown.

import type { Extension } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

export interface TableModel {
  header: string[];
  aligns: ('left' | 'center' | 'right' | null)[];
  rows: string[][];
}

export const tableWidgets: Extension = [];
export const tableArrowKeys: Extension = [];

/** A third `|` on a line of two starts a table. */
export const pipeTableTrigger: Extension = [];
export const tsvTablePaste: Extension = [];
export const typeAfterTable: Extension = [];

export function emptyTable(columns = 2, rows = 2): TableModel {
  const row = () => Array.from({ length: columns }, () => '');
  return {
    header: row(),
    aligns: row().map(() => null),
    rows: Array.from({ length: rows }, row),
  };
}

/** Puts a table in the place of the lines from `from` to `to`. */
export function insertTable(view: EditorView, from: number, to: number, table: TableModel): void {
  const lines = [table.header, table.header.map(() => '---'), ...table.rows];
  const insert = lines.map((cells) => `| ${cells.map((cell) => cell.padEnd(3)).join(' | ')} |`);
  const start = view.state.doc.lineAt(from).from;
  view.dispatch({
    changes: { from: start, to: view.state.doc.lineAt(to).to, insert: insert.join('\n') },
    selection: { anchor: start + 2 },
  });
  view.focus();
}
