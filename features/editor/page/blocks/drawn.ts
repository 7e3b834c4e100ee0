// Blocks of a note that are drawn while the cursor is elsewhere. Whoever reaches one, by key or by
// mouse, finds its Markdown.

import { type EditorState, type Range, StateField, type Transaction } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { isTouched } from '../reveal.ts';
import '#features/rendering/page/reading.css';
import './blocks.css';

export interface Block {
  from: number;
  to: number;
}

interface DrawnBlocks<Found extends Block> {
  found: readonly Found[];
  decorations: DecorationSet;
}

export interface BlockDrawing<Found extends Block> {
  /** Asked after each change of the text. */
  scan(state: EditorState): readonly Found[];
  draw(block: Found, state: EditorState): Range<Decoration>;
  /** The cursor steps over a drawing as over one character. */
  isOneStep?: boolean;
  /** Other reasons to scan again. */
  isStale?(transaction: Transaction): boolean;
}

export function drawnBlocks<Found extends Block>({
  scan,
  draw,
  isOneStep = true,
  isStale = () => false,
}: BlockDrawing<Found>): StateField<DrawnBlocks<Found>> {
  const show = (state: EditorState, found: readonly Found[]): DrawnBlocks<Found> => {
    const shown = found.filter(({ from, to }) => !isTouched(state.selection, from, to));
    return { found, decorations: Decoration.set(shown.map((block) => draw(block, state))) };
  };
  return StateField.define<DrawnBlocks<Found>>({
    create: (state) => show(state, scan(state)),
    update(blocks, transaction) {
      const { docChanged, selection, state } = transaction;
      if (docChanged || isStale(transaction)) return show(state, scan(state));
      return selection && blocks.found.length > 0 ? show(state, blocks.found) : blocks;
    },
    provide: (field) => [
      EditorView.decorations.from(field, ({ decorations }) => decorations),
      isOneStep ? EditorView.atomicRanges.of(({ state }) => state.field(field).decorations) : [],
    ],
  });
}

/** Shows the Markdown behind a drawing, with the cursor at its start. */
export function revealSource(view: EditorView, drawing: HTMLElement): void {
  view.dispatch({ selection: { anchor: view.posAtDOM(drawing) } });
  view.focus();
}
