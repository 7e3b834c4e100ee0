// Draws the visual notes that a note embeds: figures on lines of their own, small ones inside text.

import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Extension, type Range, StateField } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import type { SyntaxNode } from '@lezer/common';
import { createDelay } from '#base/page/delay.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { VISUAL_NOTE_NAME_RE } from '#vault/common/paths/index-infra.ts';
import { isTouched } from '../reveal.ts';
import { findLines, perDocument, textOf } from '../scans.ts';
import { notePathFacet } from '../state.ts';
import { type Block, drawnBlocks } from './drawn.ts';
import { type VisualEmbed, visualsRuntime } from './runtimes.ts';
import { ignoreVisual, VisualWidget } from './visual-widget.ts';

/** Milliseconds without typing after which drawings look at their visuals again. */
const REFRESH_MS = 900;

const embedLines = findLines((line) => line.includes('![['));

const embedsOf = perDocument((doc): readonly VisualEmbed[] => {
  if (embedLines(doc).length === 0) return [];
  const embeds = visualsRuntime()?.findVisualEmbeds(textOf(doc)) ?? [];
  return embeds.filter(({ target }) => VISUAL_NOTE_NAME_RE.test(target));
});

const ignoredVisuals = StateField.define<ReadonlySet<string>>({
  create: () => new Set(),
  update(ignored, { effects }) {
    const targets = effects.flatMap((effect) => (effect.is(ignoreVisual) ? effect.value : []));
    return targets.length > 0 ? new Set([...ignored, ...targets]) : ignored;
  },
});

/** The embeds that can be drawn in this note. */
function drawableEmbeds(state: EditorState): { hostPath: string; embeds: VisualEmbed[] } | null {
  const hostPath = state.facet(notePathFacet)?.();
  if (!hostPath || !visualsRuntime()) return null;
  const ignored = state.field(ignoredVisuals);
  return { hostPath, embeds: embedsOf(state.doc).filter(({ target }) => !ignored.has(target)) };
}

const figures = drawnBlocks({
  scan(state) {
    const found = drawableEmbeds(state);
    return (found?.embeds ?? [])
      .filter((embed) => embed.display !== 'inline' && standsAlone(state, embed))
      .map((embed): Block & { widget: VisualWidget } => {
        const { from, to } = state.doc.lineAt(embed.start);
        const request = { target: embed.target, hostPath: found!.hostPath };
        return { from, to, widget: new VisualWidget(request, embed.display) };
      });
  },
  draw: ({ from, to, widget }) => Decoration.replace({ widget, block: true }).range(from, to),
  isStale: ({ effects }) => effects.some((effect) => effect.is(ignoreVisual)),
});

export const visualFigureBlocks: Extension = [
  ignoredVisuals,
  figures,
  refreshAfterTyping('figure.zv-figure', (figure, text) =>
    visualsRuntime()?.figures.refresh(figure, text),
  ),
];

export const visualMinis: Extension = [
  ignoredVisuals,
  ViewPlugin.fromClass(
    class {
      decorations: DecorationSet;

      constructor(view: EditorView) {
        this.decorations = miniDecorations(view);
      }

      update({ docChanged, viewportChanged, selectionSet, startState, state, view }: ViewUpdate) {
        const isParsed = syntaxTree(startState) !== syntaxTree(state);
        const isIgnoring = startState.field(ignoredVisuals) !== state.field(ignoredVisuals);
        if (docChanged || viewportChanged || selectionSet || isParsed || isIgnoring) {
          this.decorations = miniDecorations(view);
        }
      }
    },
    {
      decorations: (plugin) => plugin.decorations,
      provide: (plugin) =>
        EditorView.atomicRanges.of((view) => view.plugin(plugin)?.decorations ?? Decoration.none),
    },
  ),
  refreshAfterTyping('.zv-mini', (mini, text) => visualsRuntime()?.minis.refresh(mini, text)),
];

function miniDecorations({ state, visibleRanges }: EditorView): DecorationSet {
  const found = drawableEmbeds(state);
  const minis: Range<Decoration>[] = [];
  for (const embed of found?.embeds ?? []) {
    const { start, end, target } = embed;
    const isSeen = visibleRanges.some(({ from, to }) => start < to && end > from);
    if (!isSeen || isTouched(state.selection, start, end) || !isInText(state, embed)) continue;
    const widget = new VisualWidget({ target, hostPath: found!.hostPath }, 'inline');
    minis.push(Decoration.replace({ widget }).range(start, end));
  }
  return Decoration.set(minis);
}

/** Whether nothing but blank lines and headings touches the embed's line. */
function standsAlone({ doc }: EditorState, { start }: VisualEmbed): boolean {
  const line = doc.lineAt(start);
  const isFree = (number: number) =>
    number < 1 ||
    number > doc.lines ||
    /^(?:\s*$| {0,3}#{1,6}(?:[ \t]|$))/.test(doc.line(number).text);
  const bodyStart = frontmatterEnd(textOf(doc));
  const isFirst = bodyStart > 0 && line.from === bodyStart;
  return (isFirst || isFree(line.number - 1)) && isFree(line.number + 1);
}

/** Whether an embed is a part of a paragraph's text, and of no link or code in it. */
function isInText(state: EditorState, { start, end }: VisualEmbed): boolean {
  let paragraph: SyntaxNode | undefined;
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(start, 1);
  for (; node; node = node.parent) {
    if (['InlineCode', 'HTMLTag', 'Comment'].includes(node.name)) return false;
    const reachesBeyond = node.from < start || node.to > end;
    if (['Link', 'Image', 'URL'].includes(node.name) && reachesBeyond) return false;
    if (node.name === 'Paragraph') paragraph = node;
  }
  if (!paragraph) return false;
  const text = state.sliceDoc(paragraph.from, paragraph.to);
  const [from, to] = [start - paragraph.from, end - paragraph.from];
  return (text.slice(0, from) + text.slice(to)).trim() !== '' && !isInLinkText(text, from, to);
}

/** Brackets in a link's text keep the parser from seeing the link. */
function isInLinkText(text: string, from: number, to: number): boolean {
  const open: number[] = [];
  for (const { index, 0: bracket } of text.matchAll(/[[\]]/g)) {
    if (bracket === '[') {
      open.push(index);
      continue;
    }
    const start = open.pop();
    const isLink = text[index + 1] === '(' && text.includes(')', index + 2);
    if (isLink && start !== undefined && start < from && to <= index) return true;
  }
  return false;
}

function refreshAfterTyping(
  selector: string,
  refresh: (drawing: HTMLElement, text: string) => void,
): Extension {
  return ViewPlugin.define((view) => {
    const rest = createDelay(REFRESH_MS, () => {
      if (!view.dom.isConnected) return;
      const text = textOf(view.state.doc);
      for (const drawing of view.dom.querySelectorAll<HTMLElement>(selector))
        refresh(drawing, text);
    });
    return {
      update({ docChanged }) {
        if (docChanged && visualsRuntime()) rest.start();
      },
      destroy: rest.stop,
    };
  });
}
