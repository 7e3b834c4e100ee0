// What a change did to the blocks of a note, so that nobody has to look at all of them again.

import { syntaxTree } from '@codemirror/language';
import type { EditorState, Transaction } from '@codemirror/state';

export interface Stretch {
  from: number;
  to: number;
}

/**
 * The stretch of the new text that holds every block made or altered by a change. Undefined while
 * the parser has not read either text to its end.
 */
export function changedBlocks({
  changes,
  startState,
  state,
}: Pick<Transaction, 'changes' | 'startState' | 'state'>): Stretch | undefined {
  if (changes.empty || !isRead(startState) || !isRead(state)) return undefined;
  const changed = { from: state.doc.length, to: 0 };
  changes.iterChangedRanges((_fromA, _toA, from, to) => {
    changed.from = Math.min(changed.from, from);
    changed.to = to;
  });
  const [before, after] = [syntaxTree(startState).topNode, syntaxTree(state).topNode];

  // A line right below a block may have become its last one.
  const above = Math.max(0, state.doc.lineAt(changed.from).from - 1);
  const starts = [before, after].map((tree) => tree.enter(above, -1)?.from ?? above);

  // A block that the parser took over as it was is followed by nothing new.
  const shift = state.doc.length - startState.doc.length;
  let block = after.childAfter(changed.to + 1);
  while (block) {
    const old = before.childAfter(block.from - shift);
    const isSame = old?.from === block.from - shift && old.toTree() === block.toTree();
    if (isSame && block.from > changed.to) break;
    block = block.nextSibling;
  }
  return { from: Math.min(above, ...starts), to: block ? block.from - 1 : state.doc.length };
}

function isRead(state: EditorState): boolean {
  return syntaxTree(state).length === state.doc.length;
}
