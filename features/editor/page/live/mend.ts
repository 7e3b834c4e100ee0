// What a key changes of the live preview: mostly one block, while a screen holds dozens.

import { syntaxTree } from '@codemirror/language';
import type { ChangeDesc, EditorState, Text } from '@codemirror/state';
import type { ViewUpdate } from '@codemirror/view';
import type { SyntaxNode } from '@lezer/common';
import { changedBlocks } from '../changed-blocks.ts';
import { formulasOf } from '../formulas.ts';
import { frontmatterFoldRange } from '../header/range.ts';
import type { Span } from './build.ts';

/**
 * The lines of the new text that are to be decorated anew; undefined when that may be all of them.
 * `visible` is what was decorated of the old text.
 */
export function linesToMend(update: ViewUpdate, visible: readonly Span[]): Span | undefined {
  const { changes, docChanged, startState, state, transactions, view } = update;
  if (!docChanged || transactions.some(({ effects }) => effects.length > 0)) return undefined;
  if (!areMoved(visible, view.visibleRanges, changes)) return undefined;
  const changed = changedBlocks(update);
  if (!changed) return undefined;

  const lines = withNeighbours(changed, syntaxTree(state).topNode, state.doc);
  const [headerBefore, header] = [startState, state].map(headerEnd) as [number, number];
  if (headerBefore !== header || lines.from <= header) return undefined;
  const selected = [startState.selection.map(changes), state.selection];
  const isSelected = selected.every(({ ranges }) =>
    ranges.every(({ from, to }) => from >= lines.from && to <= lines.to),
  );
  // Display formulas reach over several blocks.
  const areFormulasKept = areMoved(formulasOf(startState), formulasOf(state), changes);
  return isSelected && areFormulasKept ? lines : undefined;
}

/** The room between blocks knows both of them. */
function withNeighbours({ from, to }: Span, blocks: SyntaxNode, doc: Text): Span {
  const [above, below] = [blocks.childBefore(from), blocks.childAfter(to)];
  return {
    from: above ? doc.lineAt(above.from).from : 0,
    to: below ? doc.lineAt(below.to).to : doc.length,
  };
}

function headerEnd(state: EditorState): number {
  return frontmatterFoldRange(state)?.to ?? -1;
}

/** Whether a change only moved these stretches of the text. */
export function areMoved(
  before: readonly Span[],
  after: readonly Span[],
  changes: ChangeDesc,
): boolean {
  return (
    before.length === after.length &&
    before.every(
      ({ from, to }, i) =>
        changes.mapPos(from, -1) === after[i]!.from && changes.mapPos(to, 1) === after[i]!.to,
    )
  );
}
