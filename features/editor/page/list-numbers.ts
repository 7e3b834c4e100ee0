// Numbered lists go on counting when items are moved, indented, deleted or pasted in a free place.

import { type ChangeSpec, EditorState, type Text, type Transaction } from '@codemirror/state';
import { type OpenList, placeItem, readItem } from '#features/rendering/common/lists.ts';
import { CODE_BLOCKS, enclosing } from './syntax.ts';

/** Numbers that did not count before are the user's own. */
export const countingLists = EditorState.transactionFilter.of((transaction) => {
  const isIndented = ['input.indent', 'delete.dedent'].some((event) =>
    transaction.isUserEvent(event),
  );
  if (!isIndented && !changesItems(transaction)) return transaction;
  const { startState, newDoc } = transaction;
  const { doc } = startState;
  let [old, from, to] = [doc.length, newDoc.length, 0];
  transaction.changes.iterChangedRanges((fromA, _toA, fromB, toB) => {
    [old, from, to] = [Math.min(old, fromA), Math.min(from, fromB), Math.max(to, toB)];
  });
  const before = doc.lineAt(old).number;
  if (enclosing(startState, old, CODE_BLOCKS) || wrongNumbers(doc, before).length > 0) {
    return transaction;
  }
  const first = newDoc.lineAt(from).number;
  let last = newDoc.lineAt(to).number;
  // What stays behind an item that moves out begins a list in it.
  const next = Math.min(last + 1, newDoc.lines);
  const indentOf = (line: number) => readItem(newDoc.line(line).text)?.indent ?? 0;
  if (transaction.isUserEvent('delete.dedent') && indentOf(next) > indentOf(first)) last = next;
  const start = numberOf(doc.line(blockStart(doc, before)).text);
  const changes = wrongNumbers(newDoc, first, { start, lastIndented: isIndented ? last : 0 });
  return changes.length > 0 ? [transaction, { changes, sequential: true }] : transaction;
});

function changesItems(transaction: Transaction): boolean {
  if (!transaction.docChanged) return false;
  if (transaction.isUserEvent('move.line')) return true;
  if (transaction.isUserEvent('input.paste.list')) return true;
  if (!transaction.isUserEvent('delete')) return false;
  const { startState, newDoc } = transaction;
  if (newDoc.lines !== startState.doc.lines) return true;
  const { from } = startState.doc.lineAt(startState.selection.main.from);
  const isNumbered = (doc: Text) =>
    numberOf(doc.lineAt(Math.min(from, doc.length)).text) !== undefined;
  return isNumbered(startState.doc) && !isNumbered(newDoc);
}

interface Change {
  /** Of the block's first item. Defaults to its own. */
  start?: number | undefined;
  /** Items up to this line that begin a list of their own begin it with 1. */
  lastIndented?: number;
}

/** In the lists around a line, up to the next blank ones. */
function wrongNumbers(
  doc: Text,
  line: number,
  { start, lastIndented = 0 }: Change = {},
): ChangeSpec[] {
  const changes: ChangeSpec[] = [];
  const open: OpenList[] = [];
  const first = blockStart(doc, line);
  for (let at = first; at <= doc.lines; at++) {
    const { text, from } = doc.line(at);
    if (text.trim() === '') break;
    const item = readItem(text);
    if (!item) continue;
    placeItem(item, open);
    const { list } = open.at(-1)!;
    const written = numberOf(text);
    if (written === undefined || list.tag !== 'ol') continue;
    if (at === first) list.start = start ?? written;
    else if (list.items.length === 1 && at >= line && at <= lastIndented) list.start = 1;
    const number = list.start + list.items.length - 1;
    if (number === written || list.start > 1) continue; // `2019. ` may be a year
    const column = text.search(/\d/);
    const end = column + /\d+/.exec(text)![0].length;
    changes.push({ from: from + column, to: from + end, insert: String(number) });
  }
  return changes;
}

function blockStart(doc: Text, line: number): number {
  let at = line;
  while (at > 1 && doc.line(at - 1).text.trim() !== '') at--;
  return at;
}

function numberOf(text: string): number | undefined {
  const digits = /^[ \t]*(\d+)[.)][ \t]/.exec(text)?.[1];
  return digits === undefined ? undefined : Number(digits);
}
