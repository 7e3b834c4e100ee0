// Keeps the fences of a note's header whole while one types, deletes, cuts and drags around them.
// Without them the header would turn into text, or text into header. Removing all of it is allowed.

import {
  ChangeSet,
  EditorSelection,
  EditorState,
  Transaction,
  type TransactionSpec,
} from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { alreadySavedAnnotation, wholeReplaceAnnotation } from '../state.ts';
import { frontmatterSpanOf } from './range.ts';
import { type Caret, type Edit, rewriteEdits, touchesHeader } from './rewrite.ts';
import { coversHeader, headerGuardZones, outsideHeader, overlapsHeader } from './zones.ts';

/** Puts the line break back that an edit took from behind the closing fence. */
export const fusedFenceFix = EditorState.transactionFilter.of((transaction) => {
  if (isFree(transaction)) return transaction;
  const { startState, newDoc } = transaction;
  const span = frontmatterSpanOf(newDoc);
  if (span.kind !== 'fused' || frontmatterSpanOf(startState.doc).kind === 'fused') {
    return transaction;
  }
  const isWhole = editsOf(transaction).some(
    ({ from, to }) => from === 0 && to === startState.doc.length,
  );
  if (isWhole) return transaction;
  const fix = ChangeSet.of({ from: span.closeTo, insert: '\n' }, newDoc.length);
  const selection = transaction.newSelection.map(fix, 1);
  return [transaction, { changes: fix, selection, sequential: true }];
});

export const frontmatterUndoGuard = EditorState.transactionFilter.of((transaction) => {
  const { startState } = transaction;
  const zones = isFree(transaction) ? null : headerGuardZones(startState.doc);
  if (!zones) return transaction;
  const edits = editsOf(transaction);
  if (!edits.some((edit) => touchesHeader(zones, edit))) return transaction;

  const kind = {
    isInput: transaction.isUserEvent('input'),
    isMove: transaction.isUserEvent('move'),
    isDelete: transaction.isUserEvent('delete'),
    isAtCursor: startState.selection.ranges.every((range) => range.empty),
  };
  if (
    edits.some(({ from, to }) => coversHeader(zones, from, to)) &&
    !(kind.isDelete && kind.isAtCursor)
  ) {
    return transaction;
  }
  if (kind.isMove && edits.some(({ from, to }) => overlapsHeader(zones, from, to))) return [];
  const rewritten = rewriteEdits(startState.doc, zones, edits, kind);
  return rebuilt(transaction, rewritten.edits, rewritten.carets);
});

/** A selection that reaches into a fence is cut without it. */
export const frontmatterCut = EditorView.domEventHandlers({
  cut(event, view) {
    const { doc, selection } = view.state;
    const zones = headerGuardZones(doc);
    if (!zones || !event.clipboardData) return false;
    const ranges = selection.ranges.filter((range) => !range.empty);
    if (!ranges.some(({ from, to }) => overlapsHeader(zones, from, to))) return false;
    if (ranges.some(({ from, to }) => coversHeader(zones, from, to))) return false;

    event.preventDefault();
    const parts = ranges.flatMap(({ from, to }) => outsideHeader(zones, from, to));
    if (parts.length === 0) return true;
    const texts = parts.map(({ from, to }) => doc.sliceString(from, to));
    event.clipboardData.setData('text/plain', texts.join('\n'));
    const changes = view.state.changes(parts);
    view.dispatch({
      changes,
      selection: { anchor: changes.mapPos(ranges[0]!.from) },
      scrollIntoView: true,
      userEvent: 'delete.cut',
    });
    return true;
  },
});

/**
 * Beside the block that stands for the header, the browser writes into the nearest line: the one
 * below, or that of the closing fence where the note ends with it.
 */
export const typeBelowHeader = EditorView.inputHandler.of((view, from, to, text) => {
  const { empty, head } = view.state.selection.main;
  const zones = headerGuardZones(view.state.doc);
  if (!zones || !empty || from !== to || from === head) return false;
  const isBehind = head === zones.closeTo && from === head + 1;
  const isInFront = head === 0 && from === zones.closeFrom;
  if (!isBehind && !isInFront) return false;
  view.dispatch({
    changes: { from: zones.closeTo, insert: text },
    scrollIntoView: true,
    userEvent: 'input.type',
  });
  return true;
});

/** Loads, undo and redo bring texts back that were whole. */
function isFree(transaction: Transaction): boolean {
  return (
    !transaction.docChanged ||
    transaction.isUserEvent('undo') ||
    transaction.isUserEvent('redo') ||
    transaction.annotation(wholeReplaceAnnotation) === true ||
    transaction.annotation(alreadySavedAnnotation) === true
  );
}

function editsOf({ changes }: Transaction): Edit[] {
  const edits: Edit[] = [];
  changes.iterChanges((from, to, _fromB, _toB, inserted) => {
    edits.push({ from, to, insert: inserted.toString() });
  }, true);
  return edits;
}

function rebuilt(
  transaction: Transaction,
  edits: readonly Edit[],
  carets: readonly Caret[],
): TransactionSpec {
  const { startState, scrollIntoView } = transaction;
  const { selection } = startState;
  const changes = startState.changes(edits);
  const isDeletion =
    transaction.isUserEvent('delete') && selection.ranges.some((range) => !range.empty);
  const [caret] = carets;
  const userEvent = transaction.annotation(Transaction.userEvent);
  return {
    changes,
    selection:
      caret && carets.length === 1 && selection.ranges.length === 1
        ? EditorSelection.single(changes.mapPos(caret.at, -1) + caret.length)
        : isDeletion
          ? EditorSelection.create(
              selection.ranges.map(({ from }) => EditorSelection.cursor(changes.mapPos(from, 1))),
              selection.mainIndex,
            )
          : selection.map(changes, 1),
    scrollIntoView,
    ...(userEvent === undefined ? {} : { userEvent }),
  };
}
