// Blocks of a note that are drawn while the cursor is elsewhere. Whoever reaches one, by key or by
// mouse, finds its Markdown.

import { type EditorState, type Extension, type Range, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { isTouched } from '../reveal.ts';
import '../../render/reading.css';
import './blocks.css';

export interface Block {
  from: number;
  to: number;
}

interface DrawnBlocks<Found extends Block> {
  found: readonly Found[];
  decorations: DecorationSet;
}

/** `scan` is asked after each change of the text: it remembers what it found in a document. */
export function drawnBlocks<Found extends Block>(
  scan: (state: EditorState) => readonly Found[],
  draw: (block: Found) => Range<Decoration>,
  provide: (field: StateField<DrawnBlocks<Found>>) => Extension = () => [],
): StateField<DrawnBlocks<Found>> {
  const show = (state: EditorState, found: readonly Found[]): DrawnBlocks<Found> => {
    const shown = found.filter(({ from, to }) => !isTouched(state.selection, from, to));
    return { found, decorations: Decoration.set(shown.map(draw)) };
  };
  return StateField.define<DrawnBlocks<Found>>({
    create: (state) => show(state, scan(state)),
    update(blocks, { docChanged, selection, state }) {
      if (docChanged) return show(state, scan(state));
      return selection && blocks.found.length > 0 ? show(state, blocks.found) : blocks;
    },
    provide: (field) => [
      EditorView.decorations.from(field, ({ decorations }) => decorations),
      provide(field),
    ],
  });
}

/** The cursor steps over each drawing as over one character. */
export function asOneStep(field: StateField<{ decorations: DecorationSet }>): Extension {
  return EditorView.atomicRanges.of(({ state }) => state.field(field).decorations);
}

/** Shows the Markdown behind a drawing, with the cursor at its start. */
export function revealSource(view: EditorView, drawing: HTMLElement): void {
  view.dispatch({ selection: { anchor: view.posAtDOM(drawing) } });
  view.focus();
}
