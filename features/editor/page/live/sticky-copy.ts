// A copy button that stays in view while a long code block scrolls by.

import { type EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { createCopyButton } from '#features/rendering/page/copy.ts';
import { scrollerAround } from '../reveal.ts';
import { enclosing, fenceCode, fenceOf } from '../syntax.ts';

/** Less of a block than this needs no button. */
const LEAST_REST = 48;
const MARGIN = 6;

interface Place {
  top: number;
  right: number;
  /** Where the code block is in the text. */
  at: number;
}

class StickyCodeCopy {
  readonly #view: EditorView;
  readonly #dom = document.createElement('div');
  readonly #measure = { key: this, read: placeOfButton, write: this.#place.bind(this) };
  readonly #onScroll = () => this.#view.requestMeasure(this.#measure);
  #at = 0;

  constructor(view: EditorView) {
    this.#view = view;
    this.#dom.className = 'cm-lp-sticky-copy';
    this.#dom.hidden = true;
    const label = translate('reading.code.copy');
    this.#dom.append(createCopyButton(() => fenceCode(view.state, this.#at), { label }));
    view.dom.append(this.#dom);
    document.addEventListener('scroll', this.#onScroll, { capture: true, passive: true });
  }

  update({ docChanged, viewportChanged, geometryChanged }: ViewUpdate): void {
    if (docChanged || viewportChanged || geometryChanged) this.#onScroll();
  }

  destroy(): void {
    document.removeEventListener('scroll', this.#onScroll, { capture: true });
    this.#dom.remove();
  }

  #place(place: Place | undefined): void {
    // At each key: the browser computes styles anew even where the value stays.
    if (this.#dom.hidden === !!place) this.#dom.hidden = !place;
    if (!place) return;
    this.#at = place.at;
    this.#dom.style.top = `${place.top}px`;
    this.#dom.style.right = `${place.right}px`;
  }
}

export const stickyCodeCopy = ViewPlugin.fromClass(StickyCodeCopy);

function placeOfButton(view: EditorView): Place | undefined {
  const editor = view.dom.getBoundingClientRect();
  const scroller = scrollerAround(view.scrollDOM);
  const top = Math.max(editor.top, scroller?.getBoundingClientRect().top ?? 0);
  const height = top - view.documentTop + 1;
  if (height <= 0 || height >= view.contentHeight) return undefined;

  const { from } = view.lineBlockAtHeight(height);
  const node = enclosing(view.state, from, ['FencedCode'], 1);
  if (!node) return undefined;
  const { first, last } = fenceOf(view.state, node);
  if (view.documentTop + view.lineBlockAt(first.from).top >= top - 1) return undefined;
  const rest = view.documentTop + view.lineBlockAt(last.from).bottom - top;
  if (rest < LEAST_REST) return undefined;

  const content = view.contentDOM.getBoundingClientRect();
  return {
    top: top - editor.top + MARGIN,
    right: Math.max(0, editor.right - content.right) + MARGIN,
    at: node.from,
  };
}
