// The editor in which notes are written. It knows no files: it reports what changed, and whoever
// created it saves.

import { historyField } from '@codemirror/commands';
import { EditorState, Text } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { livePreviewEnabled } from '#features/rendering/page/display-prefs.ts';
import { editorExtensions } from './extensions.ts';
import { frontmatterFoldRange } from './header/range.ts';
import type { EditorOptions } from './options.ts';
import { wholeReplaceAnnotation } from './state.ts';

export { alreadySavedAnnotation } from './state.ts';
export type { WordCount } from './word-count.ts';

export interface EditorHandle {
  view: EditorView;
  getValue(): string;
  /** `saved` loads a text that is in its file: nobody hears of a change, and no undo leads back. */
  setValue(text: string, options?: { saved?: boolean }): void;
  /** All that can be undone and redone, for the next editor of the same text. */
  history(): unknown;
  focus(): void;
  destroy(): void;
}

export function createMarkdownEditor(options: EditorOptions): EditorHandle {
  const extensions = editorExtensions(options, options.livePreview ?? livePreviewEnabled());
  /** The cursor waits where the body begins: in front of the header one cannot write. */
  const start = (text: string, past?: unknown) => {
    const doc = Text.of(text.split(/\r\n?|\n/));
    const header = frontmatterFoldRange({ doc });
    const anchor = header ? Math.min(header.to + 1, doc.length) : 0;
    return EditorState.create({
      doc,
      selection: { anchor },
      extensions: past ? [extensions, historyField.init(() => past)] : extensions,
    });
  };
  const view = new EditorView({
    state: start(options.doc, options.history),
    parent: options.parent,
  });
  return {
    view,
    getValue: () => view.state.doc.toString(),
    setValue(text, { saved = false } = {}) {
      if (saved) {
        view.setState(start(text));
        return;
      }
      const { doc, selection } = view.state;
      const insert = view.state.toText(text);
      view.dispatch({
        changes: { from: 0, to: doc.length, insert },
        selection: { anchor: Math.min(selection.main.head, insert.length) },
        annotations: wholeReplaceAnnotation.of(true),
      });
    },
    history: () => view.state.field(historyField, false),
    focus: () => view.focus(),
    destroy: () => view.destroy(),
  };
}
