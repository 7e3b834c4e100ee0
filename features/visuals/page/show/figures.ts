// Fills figures: reads what their embeds name, draws it, and keeps it true.

import { parseWikilinkTarget } from '#vault/common/links/wikilinks.ts';
import { hasAddedLabels } from '../../common/spec/labels.ts';
import { setFigureParked, setFigureState, type VisualFigureModel } from './figure.ts';
import { beginRendering, liveDrawing, wake } from './live.ts';
import { painting, withPainting } from './painting.ts';
import { type ResolvedVisual, resolveVisual, type VisualRequest } from './resolve.ts';
import { visualsRuntime } from './runtime.ts';

export interface DrawingOptions {
  signal?: AbortSignal | undefined;
  /** What is shown stays until there is something new. */
  silent?: boolean;
  /** Of the figure, where it is known: asking costs a layout. */
  width?: number;
}

/** What was drawn lately, by name: a figure that comes back shows it at once, and looks again then. */
const lately = new Map<string, ResolvedVisual>();
const MOST_KEPT = 60;
const heights = new Map<string, number>();
const MOST_HEIGHTS = 400;
/** The title, the plate and the buttons. */
const AROUND_PICTURE = 72;
const UNKNOWN_HEIGHT = 260;
/** Most drawings come sooner: then nobody reads that they are awaited. */
const PATIENCE_MS = 300;
const covered = new WeakSet<HTMLElement>();

/** False when the target is no drawing: what the figure replaced comes back then. */
export async function renderVisualFigure(
  figure: HTMLElement,
  request: VisualRequest,
  { signal, silent = false, width }: DrawingOptions = {},
): Promise<boolean> {
  const runtime = visualsRuntime();
  if (!runtime) return true;
  const refresh = () => void refreshVisualFigure(figure, { signal });
  const isCurrent = beginRendering(figure, request, refresh, signal);
  const name = parseWikilinkTarget(request.target);
  const known = silent ? undefined : lately.get(name);
  if (known) paint(figure, known, width);
  const saysWait = !silent && !known;
  const patience = setTimeout(() => {
    if (saysWait && isCurrent()) setFigureState(figure, { state: 'loading' });
  }, PATIENCE_MS);

  const found = await withPainting(resolveVisual(request, runtime.io)).catch((error) => {
    console.warn('[visuals] lecture impossible', error);
    return undefined;
  });
  clearTimeout(patience);
  if (!isCurrent()) return true;
  if (found?.state === 'ok') {
    keep(lately, name, found, MOST_KEPT);
    paint(figure, found, width);
    return true;
  }
  lately.delete(name);
  const live = liveDrawing(figure)!;
  live.repaint = live.sourcePath = undefined;
  if (!found) setFigureState(figure, { state: 'error', reason: 'read-failed' });
  else if (found.state === 'not-a-visual') return false;
  else if (found.state === 'ref-missing') {
    if (runtime.io.resolveLink(name, request.hostPath) !== null) return false;
    setFigureState(figure, { state: 'missing', reason: 'ref-missing' });
  } else setFigureState(figure, { state: 'error', reason: found.state, path: found.path });
  return true;
}

export async function refreshVisualFigure(
  figure: HTMLElement,
  { signal }: DrawingOptions = {},
): Promise<void> {
  const live = liveDrawing(figure);
  if (!live) return;
  const isShown = await renderVisualFigure(figure, live.request, { signal, silent: true });
  if (!isShown) live.giveUp?.();
}

/** For which width each figure is drawn. */
const widths = new WeakMap<Element, number>();
/** A pane that gets narrow would make the words of its drawings small. */
const sizes = new ResizeObserver((entries) => {
  requestAnimationFrame(() => {
    for (const { target, contentRect } of entries) {
      const live = liveDrawing(target as HTMLElement);
      const width = figureMaxWidth(contentRect.width);
      if (!live || contentRect.width === 0 || widths.get(target) === width) continue;
      widths.set(target, width);
      wake(live, 'repaint');
    }
  });
});

function paint(figure: HTMLElement, found: ResolvedVisual, width = figure.clientWidth): void {
  const { renderVisualImage, visualHoleIds, miniProblem } = painting();
  const live = liveDrawing(figure)!;
  const { path, spec, sourcePath, freshness } = found;
  const { title, type } = spec;
  const base = { path, title: title.text, type };
  const name = parseWikilinkTarget(live.request.target);
  const display = figure.dataset.display === 'large' ? 'page' : 'block';
  if (!widths.has(figure)) sizes.observe(figure);
  widths.set(figure, figureMaxWidth(width));
  live.sourcePath = sourcePath;
  live.repaint = () => {
    const isCovered = covered.has(figure);
    const holes = isCovered ? new Set(visualHoleIds(spec)) : undefined;
    let model: VisualFigureModel;
    try {
      const maxWidth = widths.get(figure)!;
      const image = renderVisualImage(spec, { display, maxWidth, holes });
      keep(heights, name, Math.round(image.height), MOST_HEIGHTS);
      model = {
        ...base,
        ...(freshness === 'source-missing'
          ? { state: 'missing', reason: 'source-missing' }
          : { state: freshness === 'stale' ? 'stale' : 'ready' }),
        image,
        hasAdded: hasAddedLabels(spec),
        canReanchor: found.canReanchor,
        holes: isCovered,
        fitsInline: miniProblem(spec) === undefined,
      };
    } catch (error) {
      console.warn('[visuals] rendu en échec', error);
      model = { ...base, state: 'error', reason: 'render-failed' };
    }
    setFigureState(figure, model);
  };
  live.repaint();
}

/** In steps, so that a window that is drawn wider does not draw all of them anew at each pixel. */
function figureMaxWidth(width: number): number {
  const fitting = width > 0 ? Math.floor(width / 40) * 40 : 720;
  return Math.max(240, Math.min(fitting, 1400));
}

/** What a figure will probably take, so that nothing jumps when it is drawn. */
export function estimatedVisualHeight(target: string): number {
  const height = heights.get(parseWikilinkTarget(target));
  return height === undefined ? UNKNOWN_HEIGHT : height + AROUND_PICTURE;
}

/** Covers the words of the figure, or shows them again. */
export function toggleFigureHoles(figure: HTMLElement): void {
  if (!covered.delete(figure)) covered.add(figure);
  liveDrawing(figure)?.repaint?.();
}

/** Covers their words until the answer is called; what the user covered stays so. */
export function coverFigures(figures: Iterable<HTMLElement>): () => void {
  const ours = [...figures].filter((figure) => !covered.has(figure));
  ours.forEach(toggleFigureHoles);
  return () => ours.filter((figure) => covered.has(figure)).forEach(toggleFigureHoles);
}

/** The figures that one left first give their pictures back. */
const far = new Set<HTMLElement>();
const MOST_FAR = 12;

export function setFigureNear(figure: HTMLElement, isNear: boolean): void {
  const live = liveDrawing(figure);
  if (!live) return;
  live.isFar = !isNear;
  far.delete(figure);
  if (isNear) {
    const { waitsFor } = live;
    live.waitsFor = undefined;
    if (waitsFor) wake(live, waitsFor);
    setFigureParked(figure, false);
    return;
  }
  far.add(figure);
  if (far.size <= MOST_FAR) return;
  const oldest = far.values().next().value!;
  far.delete(oldest);
  setFigureParked(oldest, true);
}

function keep<Value>(kept: Map<string, Value>, key: string, value: Value, most: number): void {
  kept.delete(key);
  kept.set(key, value);
  if (kept.size > most) kept.delete(kept.keys().next().value!);
}
