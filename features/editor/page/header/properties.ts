// The note's header as the properties that reading shows, while the cursor is elsewhere.

import { type EditorState, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, WidgetType } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { type PropertiesConfig, propertiesFacet } from '../state.ts';
import { inPlaceOfHeader, isInside, revealHeader } from './fold.ts';
import { frontmatterFoldRange } from './range.ts';

export const propertiesWidget = StateField.define<DecorationSet>({
  create: properties,
  update(shown, { docChanged, selection, state }) {
    return docChanged || selection ? properties(state) : shown;
  },
  provide: (field) => [
    EditorView.decorations.from(field),
    EditorView.atomicRanges.of(({ state }) => state.field(field)),
  ],
});

function properties(state: EditorState): DecorationSet {
  const config = state.facet(propertiesFacet);
  const header = frontmatterFoldRange(state);
  if (!config || !header || isInside(state, header)) return Decoration.none;
  const widget = new PropertiesWidget(`${state.sliceDoc(0, header.to)}\n`, config);
  return inPlaceOfHeader(state, header, widget);
}

/** What makes each rendered block editable: a block may outlive the widget that made it. */
const editors = new WeakMap<HTMLElement, { destroy(): void }>();

/** A property that was changed by keyboard keeps the focus in the block that is drawn anew. */
function keepFocus(view: EditorView, dom: HTMLElement): void {
  const row = view.dom.querySelector<HTMLElement>('.cm-lp-props .zr-prop-row:focus');
  if (!row) return;
  const { propKey = '' } = row.dataset;
  queueMicrotask(() => {
    const same = dom.querySelector<HTMLElement>(`[data-prop-key="${CSS.escape(propKey)}"]`);
    if (!row.isConnected) same?.focus({ preventScroll: true });
  });
}

class PropertiesWidget extends WidgetType {
  readonly #source: string;
  readonly #config: PropertiesConfig;

  constructor(source: string, config: PropertiesConfig) {
    super();
    this.#source = source;
    this.#config = config;
  }

  override eq(other: PropertiesWidget): boolean {
    return other.#source === this.#source && other.#config === this.#config;
  }

  override get estimatedHeight(): number {
    const keys = this.#source.split('\n').length - 3;
    return 40 + 36 * Math.max(1, keys);
  }

  override toDOM(view: EditorView): HTMLElement {
    const { render, attach, rawLabel = 'YAML', rawTitle } = this.#config;
    const dom = document.createElement('div');
    dom.className = 'cm-lp-props';
    dom.innerHTML = render(this.#source);
    dom.addEventListener('toggle', () => view.requestMeasure(), true);

    const raw = document.createElement('button');
    raw.type = 'button';
    raw.className = 'cm-lp-props-raw';
    raw.textContent = rawLabel;
    raw.title = rawTitle ?? translate('editor.frontmatter.edit');
    const reveal = (event: Event) => {
      event.preventDefault();
      revealHeader(view);
    };
    raw.addEventListener('mousedown', reveal);
    raw.addEventListener('click', reveal); // a key, since a press of the mouse ends the button
    dom.append(raw);

    const editor = attach?.(dom);
    if (editor) editors.set(dom, editor);
    keepFocus(view, dom);
    return dom;
  }

  override destroy(dom: HTMLElement): void {
    editors.get(dom)?.destroy();
    editors.delete(dom);
  }

  override ignoreEvent(): boolean {
    return true;
  }
}
