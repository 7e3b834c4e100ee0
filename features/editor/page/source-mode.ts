// Markdown that stays on screen, but lighter: marks vanish and tasks get a box, except on the lines
// of the selection.

import { syntaxTree } from '@codemirror/language';
import type { EditorState, Range } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
  WidgetType,
} from '@codemirror/view';
import type { SyntaxNode, SyntaxNodeRef } from '@lezer/common';
import { notePathFacet } from './state.ts';

const HIDDEN = Decoration.replace({});

const MARKS = /^(?:HeaderMark|EmphasisMark|CodeMark|LinkMark|StrikethroughMark|URL)$/;

export const sourceMarkHiding = outsideSelection(({ state }, { name, node }) => {
  if (!MARKS.test(name) || node.from === node.to || !isMarkup(state, node)) return undefined;
  const blanks =
    name === 'HeaderMark' ? /^[ \t]*/.exec(state.sliceDoc(node.to, node.to + 9))![0] : '';
  return HIDDEN.range(node.from, node.to + blanks.length);
}, true);

/** Whether the reader of the note would not see it. */
function isMarkup(state: EditorState, node: SyntaxNode): boolean {
  const isInside = (names: RegExp) => hasAncestor(node, names);
  if (state.facet(notePathFacet) && isInside(/^Image$/)) return false; // drawn as the image
  if (node.name === 'CodeMark') return !isInside(/^(?:FencedCode|CodeBlock)$/);
  if (node.name === 'URL') return isInside(/^(?:Link|Image|LinkReference)$/);
  // Brackets that lead nowhere are brackets.
  return node.parent?.name !== 'Link' || node.parent.getChild('URL') !== null;
}

export const sourceTaskBoxes = outsideSelection(({ state }, { name, from, to }) => {
  if (name !== 'TaskMarker') return undefined;
  const isChecked = /x/i.test(state.sliceDoc(from, to));
  return Decoration.replace({ widget: new TaskBox(isChecked, from) }).range(from, to);
});

class TaskBox extends WidgetType {
  readonly #isChecked: boolean;
  readonly #position: number;

  constructor(isChecked: boolean, position: number) {
    super();
    this.#isChecked = isChecked;
    this.#position = position;
  }

  override eq(other: TaskBox): boolean {
    return other.#isChecked === this.#isChecked && other.#position === this.#position;
  }

  override toDOM(): HTMLElement {
    const dom = document.createElement('span');
    dom.className = this.#isChecked ? 'cm-md-task cm-md-task-checked' : 'cm-md-task';
    dom.textContent = this.#isChecked ? '☑' : '☐';
    dom.dataset.taskPos = String(this.#position);
    dom.ariaHidden = 'true';
    return dom;
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** Rows of tables, in both modes. */
export const tableLineClass = ViewPlugin.define(
  (view) => ({
    rows: tableRows(view),
    update({ docChanged, viewportChanged, view }: ViewUpdate) {
      if (docChanged || viewportChanged) this.rows = tableRows(view);
    },
  }),
  { decorations: ({ rows }) => rows },
);

const TABLE_ROW = Decoration.line({ class: 'cm-md-table-line' });

function tableRows({ state: { doc }, visibleRanges }: EditorView): DecorationSet {
  const rows: Range<Decoration>[] = [];
  for (const { from, to } of visibleRanges) {
    for (let line = doc.lineAt(from); ; line = doc.line(line.number + 1)) {
      if (line.text.includes('|') && /^\s*\|.*\|\s*$/.test(line.text))
        rows.push(TABLE_ROW.range(line.from));
      if (line.to >= to) break;
    }
  }
  return Decoration.set(rows);
}

/** Replaces what `decorate` names, on the visible lines where nothing is selected. */
function outsideSelection(
  decorate: (view: EditorView, node: SyntaxNodeRef) => Range<Decoration> | undefined,
  isAtomic = false,
) {
  const build = (view: EditorView): DecorationSet => {
    const isSelected = selectedLines(view.state);
    const ranges: Range<Decoration>[] = [];
    for (const { from, to } of view.visibleRanges) {
      syntaxTree(view.state).iterate({
        from,
        to,
        enter(node) {
          const decoration = isSelected(node.from) ? undefined : decorate(view, node);
          if (decoration) ranges.push(decoration);
        },
      });
    }
    return Decoration.set(ranges, true);
  };
  return ViewPlugin.define(
    (view) => ({
      decorations: build(view),
      update({ docChanged, viewportChanged, selectionSet, startState, state, view }: ViewUpdate) {
        const isParsed = syntaxTree(startState) !== syntaxTree(state);
        if (docChanged || viewportChanged || selectionSet || isParsed) {
          this.decorations = build(view);
        }
      },
    }),
    {
      decorations: ({ decorations }) => decorations,
      provide: (plugin) =>
        isAtomic
          ? EditorView.atomicRanges.of(
              (view) => view.plugin(plugin)?.decorations ?? Decoration.none,
            )
          : [],
    },
  );
}

function selectedLines({ doc, selection }: EditorState): (position: number) => boolean {
  const { from } = doc.lineAt(selection.main.from);
  const { to } = doc.lineAt(selection.main.to);
  return (position) => from <= position && position <= to;
}

function hasAncestor(node: SyntaxNode, names: RegExp): boolean {
  for (let { parent } = node; parent; parent = parent.parent) {
    if (names.test(parent.name)) return true;
  }
  return false;
}
