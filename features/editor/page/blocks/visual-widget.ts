// One embedded visual in the text, drawn by the page's visuals runtime.

import { StateEffect } from '@codemirror/state';
import { type EditorView, WidgetType } from '@codemirror/view';
import { textOf } from '../scans.ts';
import { revealSource } from './drawn.ts';
import { type VisualEmbed, type VisualRequest, visualsRuntime } from './runtimes.ts';

/** A target that is no visual stays text from now on. */
export const ignoreVisual = StateEffect.define<string>();

const renders = new WeakMap<HTMLElement, AbortController>();

export class VisualWidget extends WidgetType {
  readonly request: VisualRequest;
  readonly display: VisualEmbed['display'];

  constructor(request: VisualRequest, display: VisualEmbed['display']) {
    super();
    this.request = request;
    this.display = display;
  }

  override eq({ request, display }: VisualWidget): boolean {
    return (
      request.target === this.request.target &&
      request.hostPath === this.request.hostPath &&
      display === this.display
    );
  }

  override get estimatedHeight(): number {
    const isFigure = this.display !== 'inline';
    return (isFigure && visualsRuntime()?.heightEstimate(this.request.target)) || -1;
  }

  override toDOM(view: EditorView): HTMLElement {
    const runtime = visualsRuntime();
    const isFigure = this.display !== 'inline';
    const painter = isFigure ? runtime?.figures : runtime?.minis;
    if (!runtime || !painter) return document.createElement(isFigure ? 'div' : 'span');

    const { target, hostPath } = this.request;
    const dom = painter.create({ display: this.display, collapseKey: `${hostPath}::${target}` });
    dom.addEventListener('mousedown', (event) => {
      if ((event.target as Element).closest('button, a')) return;
      event.preventDefault();
      const path = dom.dataset.visualPath;
      if (!isFigure && path && (event.metaKey || event.ctrlKey)) runtime.open(path);
      else revealSource(view, dom);
    });

    const abort = new AbortController();
    renders.set(dom, abort);
    const request = { ...this.request, hostText: textOf(view.state.doc) };
    void painter.render(dom, request, abort.signal).then((isVisual) => {
      if (abort.signal.aborted || !view.dom.isConnected) return;
      if (isVisual) view.requestMeasure();
      else view.dispatch({ effects: ignoreVisual.of(target) });
    });
    return dom;
  }

  override destroy(dom: HTMLElement): void {
    renders.get(dom)?.abort();
    const runtime = visualsRuntime();
    (this.display === 'inline' ? runtime?.minis : runtime?.figures)?.release(dom);
  }

  override ignoreEvent(): boolean {
    return true;
  }
}
