// Single line breaks inside a paragraph shown as spaces, as strict Markdown reads them.

import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Range, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, WidgetType } from '@codemirror/view';
import { isTouched } from '../reveal.ts';

class SpaceWidget extends WidgetType {
  /**
   * One space is like another, so the editor may keep the element it has instead of drawing a new
   * one.
   */
  override eq(): boolean {
    return true;
  }

  override toDOM(): HTMLElement {
    const dom = document.createElement('span');
    dom.className = 'cm-lp-softbreak';
    dom.textContent = ' ';
    return dom;
  }
}

/**
 * Returning false for any other node skips what lies inside it, so the walk enters only nodes that
 * can hold paragraphs.
 */
const HOLDS_PARAGRAPHS = /^(?:Document|Blockquote|BulletList|OrderedList|ListItem)$/;

const SPACE = Decoration.replace({ widget: new SpaceWidget() });

/**
 * Replacements that span line breaks must come from a state field; CodeMirror refuses them from a
 * view plugin.
 */
export const softLineBreaks = StateField.define<DecorationSet>({
  create: joinedLines,
  // Moving the cursor matters as well, since a paragraph that the selection touches shows its real
  // lines.
  update: (joined, { docChanged, selection, state }) =>
    docChanged || selection ? joinedLines(state) : joined,
  provide: (field) => EditorView.decorations.from(field),
});

function joinedLines(state: EditorState): DecorationSet {
  const { doc, selection } = state;
  const breaks: Range<Decoration>[] = [];
  syntaxTree(state).iterate({
    enter({ name, from, to }) {
      if (name !== 'Paragraph') return HOLDS_PARAGRAPHS.test(name);
      let line = doc.lineAt(from);
      if (line.to >= to || isTouched(selection, from, to)) return false;
      while (line.to < to) {
        const next = doc.line(line.number + 1);
        // Two spaces or a backslash at the end make a hard break, which stays.
        if (!/(?: {2,}|\\)$/.test(line.text)) {
          // The next line's quote marks vanish with the break. In `> a` followed by `> b`,
          // positions 3 to 6 are replaced, and it reads `> a b`.
          const quote = /^[ \t]{0,3}(?:>[ \t]?)+/.exec(next.text)?.[0].length ?? 0;
          const end = line.from + line.text.trimEnd().length;
          breaks.push(SPACE.range(end, next.from + quote));
        }
        line = next;
      }
      return false;
    },
  });
  // Decoration.set needs sorted ranges; the walk goes through the document in order, so they
  // already are.
  return Decoration.set(breaks);
}
