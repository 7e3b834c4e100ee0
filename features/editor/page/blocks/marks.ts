// Marks on what matches a pattern, worked out for the visible lines and kept up line by line.

import type { Extension } from '@codemirror/state';
import {
  type Decoration,
  type DecorationSet,
  type EditorView,
  MatchDecorator,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';

type AddMark = (from: number, to: number, mark: Decoration) => void;

export function matchMarks(
  pattern: RegExp,
  decorate: (add: AddMark, from: number, match: RegExpExecArray, view: EditorView) => void,
): Extension {
  const decorator = new MatchDecorator({
    regexp: new RegExp(pattern), // it keeps a position of its own
    decorate: (add, from, _to, match, view) => decorate(add, from, match, view),
  });
  return ViewPlugin.fromClass(
    class {
      decorations: DecorationSet;

      constructor(view: EditorView) {
        this.decorations = decorator.createDeco(view);
      }

      update(update: ViewUpdate) {
        this.decorations = decorator.updateDeco(update, this.decorations);
      }
    },
    { decorations: (plugin) => plugin.decorations },
  );
}
