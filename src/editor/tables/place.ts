// Where tables stand in the text, and how one gets from them into the lines around.

import { ensureSyntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { perDocument, textOf } from '../scans.ts';
import { enclosing } from '../syntax.ts';
import { parseTable, type TableModel } from './model.ts';

export interface FoundTable {
  from: number;
  to: number;
  text: string;
  model: TableModel;
}

/** Milliseconds that one change may spend on reading the text to its end. */
const PARSE_MS = 20;

const TABLE = ['Table'];

/** Every table on lines of its own. `known` spares reading again those that did not change. */
export function findTables(state: EditorState, known: readonly FoundTable[] = []): FoundTable[] {
  const places = separatorLines(state.doc);
  if (places.length === 0) return [];
  ensureSyntaxTree(state, state.doc.length, PARSE_MS);
  const models = new Map(known.map(({ text, model }) => [text, model]));
  return places
    .map((place) => tableAt(state, place, models))
    .filter((table) => table !== undefined);
}

/** The table around a place inside it. */
export function tableAt(
  state: EditorState,
  position: number,
  models?: ReadonlyMap<string, TableModel>,
): FoundTable | undefined {
  const node = enclosing(state, position, TABLE, 1);
  if (!node) return undefined;
  const { from, to } = node;
  if (state.doc.lineAt(from).from !== from || state.doc.lineAt(to).to !== to) return undefined;
  const text = state.sliceDoc(from, to);
  const model = models?.get(text) ?? parseTable(text);
  return model ? { from, to, text, model } : undefined;
}

/** Puts the cursor on the line above or below a table, which is made where there is none. */
export function leaveTable(view: EditorView, { from, to }: FoundTable, side: -1 | 1): void {
  const edge = side === 1 ? to : from;
  const isAtEnd = edge === (side === 1 ? view.state.doc.length : 0);
  view.dispatch({
    ...(isAtEnd && { changes: { from: edge, insert: '\n' }, userEvent: 'input' }),
    selection: { anchor: side === 1 ? to + 1 : isAtEnd ? 0 : from - 1 },
    scrollIntoView: true,
  });
  view.focus();
}

/** Whether a place is an empty line that text would make a row of the table above. */
export function isRightBelowTable(state: EditorState, position: number): boolean {
  const line = state.doc.lineAt(position);
  return (
    line.number > 1 &&
    line.text === '' &&
    enclosing(state, line.from - 1, TABLE, -1)?.to === line.from - 1
  );
}

/** The first sign of each line of dashes and pipes: no table is without one. */
const separatorLines = perDocument((doc) => {
  const text = textOf(doc);
  const places: number[] = [];
  for (let at = text.indexOf('|'); at >= 0; ) {
    const start = text.lastIndexOf('\n', at) + 1;
    const next = text.indexOf('\n', at);
    const end = next < 0 ? text.length : next;
    const line = text.slice(start, end);
    if (/^[ \t|:-]*-[ \t|:-]*$/.test(line)) places.push(start + line.search(/[^ \t]/));
    at = text.indexOf('|', end);
  }
  return places;
});
