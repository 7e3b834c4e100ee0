// Single line breaks inside a paragraph shown as spaces, as strict Markdown reads them.

import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Range, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, WidgetType } from '@codemirror/view';
import { changedBlocks, type Stretch } from '../changed-blocks.ts';
import { isTouched } from '../reveal.ts';

class SpaceWidget extends WidgetType {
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

const HOLDS_PARAGRAPHS = /^(?:Document|Blockquote|BulletList|OrderedList|ListItem)$/;

const SPACE = Decoration.replace({ widget: new SpaceWidget() });

export const softLineBreaks = StateField.define<DecorationSet>({
  create: (state) => joinLines(Decoration.none, state, whole(state)),
  update(joined, transaction) {
    const { changes, docChanged, selection, startState, state } = transaction;
    const isParsed = syntaxTree(startState) !== syntaxTree(state);
    if (!docChanged && !selection && !isParsed) return joined;
    const changed = docChanged || isParsed ? changedBlocks(transaction) : NOWHERE;
    if (!changed) return joinLines(Decoration.none, state, whole(state));
    // Paragraphs that the selection left or reached change too.
    const touched = [startState.selection.map(changes), state.selection].flatMap(({ ranges }) =>
      ranges.map(({ from, to }) => blocksAround(state, from, to)),
    );
    return [changed, ...touched].reduce(
      (shown, stretch) => joinLines(shown, state, stretch),
      joined.map(changes),
    );
  },
  provide: (field) => EditorView.decorations.from(field),
});

/** Holds no line break. */
const NOWHERE: Stretch = { from: 0, to: 0 };

const whole = ({ doc }: EditorState): Stretch => ({ from: 0, to: doc.length });

function blocksAround(state: EditorState, from: number, to: number): Stretch {
  const { topNode } = syntaxTree(state);
  const first = topNode.enter(from, -1) ?? topNode.enter(from, 1);
  const last = topNode.enter(to, 1) ?? topNode.enter(to, -1);
  return { from: Math.min(from, first?.from ?? from), to: Math.max(to, last?.to ?? to) };
}

/** Works out the line breaks of a stretch anew. */
function joinLines(joined: DecorationSet, state: EditorState, stretch: Stretch): DecorationSet {
  const { doc, selection } = state;
  const isInside = (from: number, to: number) => from >= stretch.from && to <= stretch.to;
  const breaks: Range<Decoration>[] = [];
  syntaxTree(state).iterate({
    ...stretch,
    enter({ name, from, to }) {
      if (name !== 'Paragraph') return HOLDS_PARAGRAPHS.test(name);
      let line = doc.lineAt(from);
      if (line.to >= to || isTouched(selection, from, to)) return false;
      while (line.to < to) {
        const next = doc.line(line.number + 1);
        if (!/(?: {2,}|\\)$/.test(line.text)) {
          const quote = /^[ \t]{0,3}(?:>[ \t]?)+/.exec(next.text)?.[0].length ?? 0;
          const start = line.from + line.text.trimEnd().length;
          const end = next.from + quote;
          if (isInside(start, end)) breaks.push(SPACE.range(start, end));
        }
        line = next;
      }
      return false;
    },
  });
  return joined.update({
    filterFrom: stretch.from,
    filterTo: stretch.to,
    filter: (from, to) => !isInside(from, to),
    add: breaks,
  });
}
