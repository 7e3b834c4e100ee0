// Where the cursor of an editor stands. It is counted from where the text begins: a header may grow meanwhile.

import type { EditorView } from '@codemirror/view';
import { textColumn } from '#features/rendering/common/line-marks.ts';
import { visibleBand } from './outline.ts';
import type { ScrollAnchor } from './place.ts';
import { services } from './services.ts';

export function readCursor(view: EditorView): number {
  return Math.max(0, view.state.selection.main.head - textStart(view));
}

/** The offset in the note of a cursor that was counted. */
export function cursorAt(view: EditorView, counted: number | undefined): number | undefined {
  return counted === undefined
    ? undefined
    : Math.min(textStart(view) + counted, view.state.doc.length);
}

interface Seen {
  /** Where the cursor was when the note was last edited. */
  last: number | undefined;
  /** What stood at the top; undefined for one who has not scrolled. */
  seen: ScrollAnchor | undefined;
  scroller: HTMLElement | undefined;
}

/** Where the cursor was. One who has scrolled away from there writes in what is in sight. */
export function cursorToGoOn(view: EditorView, { last, seen, scroller }: Seen): number {
  const before = cursorAt(view, last);
  if (!seen) return before ?? belowTitle(view);
  const sight = seen.sight ?? visibleBand(view, scroller, 1);
  const line = before === undefined ? 0 : view.state.doc.lineAt(before).number;
  if (before !== undefined && line >= sight.first && line <= sight.last) return before;
  return Math.max(textStart(view), firstText(view, seen.line, sight.last));
}

/** Not in the header, which would unfold. */
export function firstInSight(view: EditorView, scroller: HTMLElement | undefined): number {
  const { first } = visibleBand(view, scroller, 0);
  return Math.max(textStart(view), view.state.doc.line(first).from);
}

/** Where the text begins below its header. */
function textStart({ state }: EditorView): number {
  const header = services.editor.frontmatterFoldRange(state);
  return header ? Math.min(header.to + 1, state.doc.length) : 0;
}

/** Where the text begins below the note's title, if it has one. */
function belowTitle(view: EditorView): number {
  const { doc } = view.state;
  const start = textStart(view);
  const above = /^\s*(?:# .*\s*)?/.exec(doc.sliceString(start))![0];
  const at = start + above.length;
  return at === doc.length ? at : firstText(view, doc.lineAt(at).number, doc.lines);
}

/** Where the first block of plain text begins, from a block's first line on. */
function firstText({ state: { doc } }: EditorView, line: number, last: number): number {
  const start = Math.min(line, doc.lines);
  for (let at = start; at <= Math.min(last, doc.lines); at++) {
    const { text, from } = doc.line(at);
    const isBlockStart = at === start || doc.line(at - 1).text.trim() === '';
    const column = textColumn(text);
    if (isBlockStart && /^[\p{L}\p{N}*_["'(«“]/u.test(text.slice(column))) return from + column;
  }
  return doc.line(start).from;
}
