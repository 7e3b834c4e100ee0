// The note's header folded into one line while the cursor is elsewhere.

import { type EditorState, Prec, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, WidgetType } from '@codemirror/view';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { frontmatterFoldRange, type HeaderRange } from './range.ts';

const foldField = StateField.define<DecorationSet>({
  create: foldedHeader,
  update(folded, { docChanged, selection, state }) {
    return docChanged || selection ? foldedHeader(state) : folded;
  },
  provide: (field) => [
    EditorView.decorations.from(field),
    EditorView.atomicRanges.of(({ state }) => state.field(field)),
  ],
});

export const frontmatterFold = [
  foldField,
  // Ahead of the keys that would write into the text.
  Prec.highest(
    EditorView.domEventHandlers({
      mousedown: openFold,
      keydown: (event, view) => /^(?:Enter| )$/.test(event.key) && openFold(event, view),
    }),
  ),
];

/** Puts the cursor into the header, which shows it as it is written. */
export function revealHeader(view: EditorView): void {
  const { doc } = view.state;
  const anchor = doc.line(Math.min(2, doc.lines)).from;
  view.dispatch({ selection: { anchor }, scrollIntoView: true });
  view.focus();
}

function foldedHeader(state: EditorState): DecorationSet {
  const header = frontmatterFoldRange(state);
  const { from, to } = state.selection.main;
  if (!header || (from < header.to && to > 0)) return Decoration.none;
  return inPlaceOfHeader(state, header, new FoldWidget(header.count));
}

/** Leaves a line to write in where the note is nothing but its header. */
export function inPlaceOfHeader(
  { doc }: EditorState,
  { to }: HeaderRange,
  widget: WidgetType,
): DecorationSet {
  const block = Decoration.replace({ widget, block: true });
  if (to < doc.length) return Decoration.set(block.range(0, to));
  const { from } = doc.lineAt(to);
  return Decoration.set([block.range(0, from - 1), Decoration.replace({}).range(from, to)]);
}

function openFold(event: Event, view: EditorView): boolean {
  if (!(event.target as Element).closest('.cm-frontmatter-fold')) return false;
  event.preventDefault();
  if (frontmatterFoldRange(view.state)) revealHeader(view);
  return true;
}

class FoldWidget extends WidgetType {
  readonly #count: number;

  constructor(count: number) {
    super();
    this.#count = count;
  }

  override eq(other: FoldWidget): boolean {
    return other.#count === this.#count;
  }

  override toDOM(): HTMLElement {
    const dom = document.createElement('div');
    dom.className = 'cm-frontmatter-fold';
    dom.title = translate('editor.frontmatter.edit');
    dom.tabIndex = 0;
    dom.role = 'button';
    dom.ariaLabel = translate('editor.frontmatter.folded');
    const label =
      this.#count > 0
        ? translate('editor.frontmatter.count', { n: this.#count })
        : translate('editor.frontmatter.title');
    dom.innerHTML = iconHtml('settings');
    dom.append(` ${label}`);
    return dom;
  }

  override ignoreEvent(): boolean {
    return false;
  }
}
