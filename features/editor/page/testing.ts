// An editor in the page for a test, gone when the test is over.

import { forceParsing } from '@codemirror/language';
import { onTestFinished } from 'vitest';
import { createMarkdownEditor } from './editor.ts';
import type { EditorOptions } from './options.ts';

/** `|` in the text is where the cursor stands, two of them what is selected. */
export function openEditor(text = '', options: Partial<EditorOptions> = {}) {
  const parent = document.createElement('div');
  document.body.append(parent);
  const saved: string[] = [];
  const [before = '', selected, after] = text.split('|');
  const editor = createMarkdownEditor({
    parent,
    doc: before + (selected ?? '') + (after ?? ''),
    livePreview: true,
    onSave: (text) => saved.push(text),
    resolveLink: () => true,
    noteTitles: () => [],
    ...options,
  });
  onTestFinished(() => {
    editor.destroy();
    parent.remove();
  });
  if (selected !== undefined) {
    const head = after === undefined ? before.length : before.length + selected.length;
    editor.view.dispatch({ selection: { anchor: before.length, head } });
  }
  forceParsing(editor.view, editor.view.state.doc.length, 10_000); // a busy machine takes its time
  editor.focus();
  return {
    ...editor,
    parent,
    /** What was handed over to be saved. */
    saved,
    /** The text with its cursor or selection, written as above. */
    marked(): string {
      const { doc, selection } = editor.view.state;
      const { from, to } = selection.main;
      const end = from === to ? '' : `|${doc.sliceString(to)}`;
      return `${doc.sliceString(0, from)}|${doc.sliceString(from, end ? to : undefined)}${end}`;
    },
  };
}
