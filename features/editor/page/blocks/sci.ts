// Draws diagrams, molecules and formulas in place of their source.

import type { EditorState } from '@codemirror/state';
import { Decoration, type EditorView, WidgetType } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { createCodeCopyButton } from '#features/rendering/page/copy.ts';
import { renderMathAndScience } from '#features/rendering/page/science/science.ts';
import { formulasOf } from '../formulas.ts';
import { type Block, drawnBlocks, revealSource } from './drawn.ts';
import { drawnFences } from './fence-scan.ts';

interface SciBlock extends Block {
  kind: 'mermaid' | 'smiles' | 'math';
  /** The whole block as it is written. */
  text: string;
}

export const sciBlocks = drawnBlocks({
  scan: findSciBlocks,
  draw({ from, to, kind, text }) {
    const widget = new SciWidget(kind, text);
    return Decoration.replace({ widget, block: true }).range(from, to);
  },
});

/** Whether a drawing stands for the fence that starts at `from` while the cursor is elsewhere. */
export function isDrawnFence(state: EditorState, from: number): boolean {
  return state.field(sciBlocks, false)?.found.some((block) => block.from === from) === true;
}

function findSciBlocks(state: EditorState): SciBlock[] {
  const fences = drawnFences(state.doc).flatMap(({ from, to, info }) =>
    info.sci !== null && info.group === null ? { from, to, kind: info.sci } : [],
  );
  const formulas = formulasOf(state).map((formula) => ({ ...formula, kind: 'math' as const }));
  const blocks = [...fences, ...formulas].sort((a, b) => a.from - b.from);
  return blocks
    .filter(({ from }, index) => from > (blocks[index - 1]?.to ?? -1))
    .map((block) => ({ ...block, text: state.sliceDoc(block.from, block.to) }));
}

/** Heights of drawings by their source, so that the text does not jump when one is drawn again. */
const sciHeightCache = new Map<string, number>();

const sizes = new WeakMap<HTMLElement, ResizeObserver>();

class SciWidget extends WidgetType {
  readonly kind: SciBlock['kind'];
  readonly text: string;

  constructor(kind: SciBlock['kind'], text: string) {
    super();
    this.kind = kind;
    this.text = text;
  }

  override eq(other: SciWidget): boolean {
    return this.kind === other.kind && this.text === other.text;
  }

  override get estimatedHeight(): number {
    return sciHeightCache.get(this.text) ?? -1;
  }

  override toDOM(view: EditorView): HTMLElement {
    const dom = document.createElement('div');
    dom.className = `cm-lp-sci cm-lp-sci-${this.kind}`;
    dom.title = translate('editor.sci.edit');
    dom.innerHTML = renderMarkdown(this.text);
    renderMathAndScience(dom, { copyButton: createCodeCopyButton });
    dom.addEventListener('dblclick', (event) => {
      event.preventDefault();
      revealSource(view, dom);
    });
    const size = new ResizeObserver(() => {
      if (dom.offsetHeight === 0) return;
      sciHeightCache.set(this.text, dom.offsetHeight);
      view.requestMeasure();
    });
    size.observe(dom);
    sizes.set(dom, size);
    return dom;
  }

  override destroy(dom: HTMLElement): void {
    sizes.get(dom)?.disconnect();
  }

  override ignoreEvent(): boolean {
    return true;
  }
}
