// The caret as one sees it. The editor component moves its own by its place in the page, which lays
// the whole page out a second time at each key; this one is only painted elsewhere.

import { EditorSelection, type SelectionRange } from '@codemirror/state';
import { type EditorView, type LayerMarker, layer, RectangleMarker } from '@codemirror/view';

const CLASS = 'cm-drawn-caret';

/** How far it stands out to the left of its place: its margin. */
const HALF_WIDTH = 1;

export const drawnCaret = layer({
  above: true,
  class: 'cm-cursorLayer', // it is shown, and blinks, as the component's
  mount: (dom) => dom.classList.add(CLASS),
  update: ({ docChanged, selectionSet }) => docChanged || selectionSet,
  markers(view) {
    const { ranges, main } = view.state.selection;
    return ranges.flatMap((range) => caretsAt(view, range, range === main));
  },
});

function caretsAt(view: EditorView, range: SelectionRange, isMain: boolean): Caret[] {
  const name = `cm-cursor cm-cursor-${isMain ? 'primary' : 'secondary'}`;
  const place = range.empty ? range : EditorSelection.cursor(range.head, range.assoc);
  const origin = view.scrollDOM.getBoundingClientRect();
  return RectangleMarker.forRange(view, name, place).map(({ left, top, height }) => {
    const x = wholePixels(origin.left - HALF_WIDTH, left);
    const y = wholePixels(origin.top, top);
    return new Caret(name, x, y, wholePixels(origin.top + top, height));
  });
}

/** A length from `start` on, ending where the screen would end it: what moves otherwise gets blurred. */
function wholePixels(start: number, length: number): number {
  const ratio = devicePixelRatio;
  return (Math.round((start + length) * ratio) - Math.round(start * ratio)) / ratio;
}

class Caret implements LayerMarker {
  readonly #name: string;
  readonly #move: string;
  readonly #height: string;

  constructor(name: string, x: number, y: number, height: number) {
    this.#name = name;
    this.#move = `translate(${x}px, ${y}px)`;
    this.#height = `${height}px`;
  }

  eq(other: Caret): boolean {
    return (
      this.#name === other.#name && this.#move === other.#move && this.#height === other.#height
    );
  }

  draw(): HTMLElement {
    const caret = document.createElement('div');
    caret.className = this.#name;
    this.#place(caret);
    return caret;
  }

  update(caret: HTMLElement, before: Caret): boolean {
    if (before.#name !== this.#name) return false;
    this.#place(caret);
    return true;
  }

  #place(caret: HTMLElement): void {
    caret.style.transform = this.#move;
    caret.style.height = this.#height;
  }
}
