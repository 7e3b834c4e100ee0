// Lines in Arabic, Hebrew and their like begin at the right, and the caret moves through them as one
// reads. Notes without such a letter cost nothing.

import { RangeSetBuilder, StateField } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import { beginsRightToLeft, holdsRightToLeft } from '#base/common/writing-direction.ts';
import { CODE_BLOCKS, enclosing } from './syntax.ts';

const rightToLeft = Decoration.line({ attributes: { dir: 'rtl' } });

const holdsSome = StateField.define<boolean>({
  create: ({ doc }) => holdsRightToLeft(doc.toString()),
  update(holds, { changes, docChanged }) {
    if (holds || !docChanged) return holds;
    let isNew = false;
    changes.iterChanges((_fromA, _toA, _fromB, _toB, text) => {
      isNew ||= holdsRightToLeft(text.toString());
    });
    return isNew;
  },
  provide: (field) => EditorView.perLineTextDirection.from(field),
});

const lines = ViewPlugin.define(
  (view) => ({
    shown: linesOf(view),
    update({ docChanged, viewportChanged, view }: ViewUpdate) {
      if (docChanged || viewportChanged) this.shown = linesOf(view);
    },
  }),
  { decorations: ({ shown }) => shown },
);

/** Letters that are no text: of a ticked task, and of a callout's kind. */
const MARKS = /\[(?:[xX]|![A-Za-z]+)\]/;

export const textDirection = [holdsSome, lines];

function linesOf({ state, visibleRanges }: EditorView): DecorationSet {
  if (!state.field(holdsSome)) return Decoration.none;
  const found = new RangeSetBuilder<Decoration>();
  let done = -1;
  for (const { from, to } of visibleRanges) {
    for (let at = from; at <= to; ) {
      const line = state.doc.lineAt(at);
      const isTurned = line.from > done && beginsRightToLeft(line.text.replace(MARKS, ''));
      if (isTurned && !enclosing(state, line.from, CODE_BLOCKS, 1)) {
        found.add(line.from, line.from, rightToLeft);
      }
      done = line.from;
      at = line.to + 1;
    }
  }
  return found.finish();
}
