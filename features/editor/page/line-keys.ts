// Keys that know of the marks before a line's text: those of lists, tasks, quotes and headings.

import { indentLess, indentMore } from '@codemirror/commands';
import { insertNewlineContinueMarkupCommand } from '@codemirror/lang-markdown';
import { syntaxTree } from '@codemirror/language';
import {
  type ChangeSpec,
  EditorSelection,
  type EditorState,
  type StateCommand,
  type Text,
  Transaction,
  type TransactionSpec,
} from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { textColumn } from '#features/rendering/common/line-marks.ts';
import { type OpenList, placeItem, readItem } from '#features/rendering/common/lists.ts';
import { isInHeader } from './header/zones.ts';
import { CODE_BLOCKS, enclosing } from './syntax.ts';

const continueMarkup = insertNewlineContinueMarkupCommand({ nonTightLists: false });

/** Goes on with the list or quote. Where the text moves down, the item that it leaves stays one. */
export function continueLine(view: EditorView): boolean {
  const { state } = view;
  const { head } = state.selection.main;
  const line = state.doc.lineAt(head);
  const [before, after] = [line.text.slice(0, head - line.from), state.sliceDoc(head, line.to)];
  const isLeftEmpty =
    /^[ \t>]*(?:[-*+]|\d+[.)])(?: \[[ xX]\])?[ \t]+$/.test(before) && after.trim() !== '';
  return continueMarkup({
    state,
    dispatch(transaction) {
      const end = transaction.newDoc.lineAt(line.from).to;
      view.dispatch(...together(transaction, isLeftEmpty ? [{ from: end, insert: ' ' }] : []));
    },
  });
}

/** Tab moves list items, what belongs to them, and code. Of other text it would make code. */
export const indentKeymap = keymap.of([
  {
    key: 'Tab',
    run: (view) => !isIndentable(view.state) || indent(view, indentMore),
    shift: (view) => indent(view, indentLess),
  },
]);

/** To the text, which begins behind its marks, and from there to the line's very start. */
export const homeKeymap = keymap.of(
  [{ key: 'Home' }, { mac: 'Cmd-ArrowLeft' }].map((key) => ({
    ...key,
    run: (view) => toText(view, false),
    shift: (view) => toText(view, true),
  })),
);

function toText(view: EditorView, isSelecting: boolean): boolean {
  const { state } = view;
  const { main, ranges } = state.selection;
  const line = state.doc.lineAt(main.head);
  const column = textColumn(line.text);
  const start = line.from + column;
  const isMarked = line.text.slice(0, column).trim() !== '';
  if (ranges.length > 1 || main.head <= start || !isMarked) return false;
  if (view.moveToLineBoundary(main, false).head > start) return false; // a later row of a long line
  if (isInHeader(state, line.from) || enclosing(state, start, CODE_BLOCKS, -1)) return false;
  const selection = EditorSelection.range(isSelecting ? main.anchor : start, start);
  view.dispatch({ selection, scrollIntoView: true, userEvent: 'select' });
  return true;
}

const LIST = /^(?:BulletList|OrderedList)$/;
const CODE = /^(?:FencedCode|CodeBlock|HTMLBlock)$/;

/** Goes by the block around the selection's start, on an empty line by the one above. */
function isIndentable(state: EditorState): boolean {
  const { doc, selection } = state;
  let line = doc.lineAt(selection.main.from);
  while (line.number > 1 && line.text.trim() === '') line = doc.line(line.number - 1);
  const block = syntaxTree(state).topNode.enter(line.from + line.text.search(/\S|$/), 1);
  if (!block) return false;
  return LIST.test(block.name) || CODE.test(block.name) || LIST.test(block.prevSibling?.name ?? '');
}

/** Numbers that counted through the list do so afterwards; those that did not are left alone. */
function indent(view: EditorView, command: StateCommand): boolean {
  const { state } = view;
  const { from, to } = state.selection.main;
  const { doc } = state;
  const [first, last] = [doc.lineAt(from).number, doc.lineAt(to).number];
  const counts = !enclosing(state, from, CODE_BLOCKS) && wrongNumbers(doc, first).length === 0;
  return command({
    state,
    dispatch(transaction) {
      const changes = counts ? wrongNumbers(transaction.newDoc, first, last) : [];
      view.dispatch(...together(transaction, changes));
    },
  });
}

/** In the list around a line. The lines up to `lastMoved` begin a list of their own with 1. */
function wrongNumbers(doc: Text, line: number, lastMoved = 0): ChangeSpec[] {
  let at = line;
  while (at > 1 && doc.line(at - 1).text.trim() !== '') at--;
  const changes: ChangeSpec[] = [];
  const open: OpenList[] = [];
  for (; at <= doc.lines; at++) {
    const { text, from } = doc.line(at);
    if (text.trim() === '') break;
    const item = readItem(text);
    if (!item) continue;
    placeItem(item, open);
    const { list } = open.at(-1)!;
    const [written, blanks, digits] = /^([ \t]*)(\d+)/.exec(text) ?? [];
    if (written === undefined || list.tag !== 'ol') continue;
    if (list.items.length === 1 && at >= line && at <= lastMoved) list.start = 1;
    const number = String(list.start + list.items.length - 1);
    const start = from + blanks!.length;
    if (number !== digits)
      changes.push({ from: start, to: start + digits!.length, insert: number });
  }
  return changes;
}

/** One step of undo. */
function together(transaction: Transaction, changes: ChangeSpec[]): TransactionSpec[] {
  const { changes: first, selection, scrollIntoView } = transaction;
  const userEvent = transaction.annotation(Transaction.userEvent)!;
  return [
    { changes: first, ...(selection && { selection }), scrollIntoView, userEvent },
    { changes, sequential: true },
  ];
}
