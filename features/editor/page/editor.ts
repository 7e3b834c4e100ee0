// The editor in which notes are written. It knows no files: it reports what changed, and whoever
// created it saves.

import { EditorState, Text } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { livePreviewEnabled } from '#features/rendering/page/display-prefs.ts';
import { editorExtensions } from './extensions.ts';
import { frontmatterFoldRange } from './header/range.ts';
import type { HostKeys } from './keys.ts';
import { type NotePath, type PropertiesConfig, wholeReplaceAnnotation } from './state.ts';
import type { WordCount } from './word-count.ts';

export type { PropertiesConfig } from './state.ts';
export { alreadySavedAnnotation } from './state.ts';
export type { WordCount } from './word-count.ts';

export interface EditorOptions extends HostKeys {
  doc: string;
  parent: HTMLElement;
  onSave(text: string): void;
  /** Called after each change that is not in the file yet. */
  onDirty?(): void;
  /** Whether a wikilink's target names an existing note. */
  resolveLink(target: string): boolean;
  /** Offered behind `[[`, in this order. */
  noteTitles(): readonly string[];
  /** Folds the note's header into one line. */
  collapseFrontmatter?: boolean;
  /** Without it, the editor takes and draws no media. */
  notePath?: NotePath;
  /** Hides markup away from the cursor. Defaults to what the user chose in the settings. */
  livePreview?: boolean;
  onGeometryChange?(): void;
  /** Shown while there is no text. */
  placeholder?: string;

  // These serve in live preview alone.
  properties?: PropertiesConfig;
  onOpenWikilink?(target: string): void;
  onWordCount?(count: WordCount): void;
  /** Shows a single line break inside a paragraph as a space. */
  strictLineBreaks?: boolean;
}

export interface EditorHandle {
  view: EditorView;
  getValue(): string;
  /** `saved` loads a text that is in its file: nobody hears of a change, and no undo leads back. */
  setValue(text: string, options?: { saved?: boolean }): void;
  focus(): void;
  destroy(): void;
}

export function createMarkdownEditor(options: EditorOptions): EditorHandle {
  const extensions = editorExtensions(options, options.livePreview ?? livePreviewEnabled());
  /** The cursor waits where the body begins: in front of the header one cannot write. */
  const start = (text: string) => {
    const doc = Text.of(text.split(/\r\n?|\n/));
    const header = frontmatterFoldRange({ doc });
    const anchor = header ? Math.min(header.to + 1, doc.length) : 0;
    return EditorState.create({ doc, selection: { anchor }, extensions });
  };
  const view = new EditorView({ state: start(options.doc), parent: options.parent });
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
    focus: () => view.focus(),
    destroy: () => view.destroy(),
  };
}
