// Colours the Markdown on screen.

import { type HighlightStyle, syntaxTree } from '@codemirror/language';
import { type Extension, Prec, RangeSetBuilder } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import { highlightTree } from '@lezer/highlight';

/** As `syntaxHighlighting` does, which however steps over every block above the screen. */
export function visibleHighlighting(style: HighlightStyle): Extension {
  const marks = new Map<string, Decoration>();
  const markFor = (className: string): Decoration => {
    const mark = marks.get(className) ?? Decoration.mark({ class: className });
    marks.set(className, mark);
    return mark;
  };

  const highlight = ({ state, visibleRanges }: EditorView): DecorationSet => {
    const colors = new RangeSetBuilder<Decoration>();
    for (const { from, to } of visibleRanges) {
      syntaxTree(state).iterate({
        from,
        to,
        enter({ type, from: start, to: end, node }) {
          if (type.isTop) return true;
          const [first, last] = [Math.max(0, from - start), Math.min(to, end) - start];
          const put = (from: number, to: number, className: string) =>
            colors.add(start + from, start + to, markFor(className));
          highlightTree(node.toTree(), style, put, first, last);
          return false;
        },
      });
    }
    return colors.finish();
  };

  const plugin = ViewPlugin.define(
    (view) => ({
      colors: highlight(view),
      update({ startState, state, viewportChanged, view }: ViewUpdate) {
        const isParsed = syntaxTree(startState) !== syntaxTree(state);
        if (isParsed || viewportChanged) this.colors = highlight(view);
      },
    }),
    { decorations: ({ colors }) => colors },
  );
  const sheet = style.module ? EditorView.styleModule.of(style.module) : [];
  return [Prec.high(plugin), sheet];
}
