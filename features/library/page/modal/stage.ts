// The sources of the library as a graph or as a gallery, with their covers and the one that is selected.

import { translate } from '#base/page/i18n.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import type { LibrarySource, ViewGraph } from '../../common/corpus-graph.ts';
import { isGraphShown, type LibraryDisplay } from '../../common/display.ts';
import { digestStatus, graphExtract, LIBRARY_KIND_COLOURS } from '../../common/views.ts';
import { createCorpusCanvas, neighbourhoodOf } from '../graph/canvas.ts';
import type { LibraryOperations } from '../operations.ts';
import type { CoverUrls } from './cover-urls.ts';
import { legendMarkup, nodeTooltip, statisticsMarkup } from './figures.ts';
import { readLibraryForces } from './forces-panel.ts';
import { galleryElements, showCover } from './gallery.ts';

export interface StageOptions {
  covers: CoverUrls;
  countNotes: LibraryOperations['countNotes'];
  onSelect(id: string): void;
  onDeselect(): void;
  onTension(a: string, b: string): void;
  /** Asked for by whoever uses the keyboard. */
  onGallery(): void;
}

const REDRAW_DELAY_MS = 48;
/** More of them are no picture any more. */
const MOST_DRAWN = 200;

/** `dom` holds a place for each of them; `current` is what the window shows. */
export function createStage(
  dom: HTMLElement,
  current: () => LibraryDisplay,
  { covers, countNotes, onSelect, onDeselect, onTension, onGallery }: StageOptions,
) {
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const [gallery, statistics, legend] = [slot('gallery'), slot('stats'), slot('legend')];
  const surface = dom.querySelector('canvas')!;
  const canvas = createCorpusCanvas(surface, {
    forces: readLibraryForces(),
    onNodeClick: onSelect,
    onEdgeClick: ({ kind, a, b }) => (kind === 'tension' ? onTension(a, b) : onSelect(a)),
    onBackgroundClick: onDeselect,
    tooltipFor: (id) => nodeTooltip(current().shown, id),
  });
  /** Of a large library the graph has a part. */
  let drawn: ViewGraph = { nodes: [], edges: [] };
  let isDrawing = false;
  let isRedrawDue = false;

  gallery.addEventListener('click', ({ target }) => {
    const id = (target as Element).closest<HTMLElement>('[data-card]')?.dataset.card;
    if (id) onSelect(id);
  });
  legend.addEventListener('click', ({ target }) => {
    if (!(target as Element).closest('[data-act="kbd-gallery"]')) return;
    onGallery();
    (selectedCard() ?? gallery.querySelector<HTMLElement>('.biblio-card'))?.focus();
  });

  return {
    show,
    markSelected,
    selectedCard,
    redraw,
    coverCame,
    setForces: canvas.setForces,
    /** Nothing is faint any more. */
    clearFocus: () => canvas.setFocus(null),
    /** Until it is shown again. */
    rest,
  };

  function show(): void {
    const { graph, view, shown } = current();
    const hasSources = graph.nodes.length > 0;
    const isGraph = isGraphShown(current());
    surface.hidden = legend.hidden = statistics.hidden = !isGraph || !hasSources;
    gallery.hidden = isGraph || !hasSources;
    if (!hasSources) {
      rest();
      return;
    }
    if (isGraph) {
      statistics.innerHTML = statisticsMarkup(graph);
      legend.innerHTML = legendMarkup(shown, MOST_DRAWN);
      relocalizeMarkup(legend);
      isDrawing = true;
      canvas.start();
      draw();
    } else {
      rest();
      gallery.replaceChildren(...galleryElements(graph, shown, view.preset));
      fillCards();
    }
    markSelected();
  }

  function rest(): void {
    isDrawing = false;
    canvas.stop();
  }

  /** The graph has other pictures now; elements are shown anew by themselves. */
  function redraw(): void {
    if (!isDrawing) return;
    draw();
    markSelected();
  }

  function draw(): void {
    const { shown, selected } = current();
    drawn = graphExtract(shown, MOST_DRAWN, selected);
    const nodes = drawn.nodes.map(({ id, title, kind, cover }) => ({
      id,
      label: title,
      colour: LIBRARY_KIND_COLOURS[kind],
      cover: covers.known(cover),
    }));
    canvas.setData(nodes, drawn.edges);
  }

  function markSelected(): void {
    const { shown, selected } = current();
    if (isDrawing) {
      const has = ({ nodes }: ViewGraph) => nodes.some(({ id }) => id === selected);
      if (has(shown) && !has(drawn)) draw(); // it takes the place of another
      canvas.setSelected(selected);
      if (selected !== null) canvas.setFocus(neighbourhoodOf(shown.edges, selected));
    }
    for (const card of gallery.querySelectorAll<HTMLElement>('[data-card]')) {
      const isOn = card.dataset.card === selected;
      card.classList.toggle('on', isOn);
      if (isOn) card.setAttribute('aria-current', 'true');
      else card.removeAttribute('aria-current');
    }
  }

  /** Null beside the graph. */
  function selectedCard(): HTMLElement | null {
    return gallery.hidden ? null : gallery.querySelector<HTMLElement>('[aria-current]');
  }

  function cardOf(id: string): HTMLElement | null {
    return gallery.querySelector<HTMLElement>(`[data-card="${CSS.escape(id)}"]`);
  }

  /** With what is known of each, or still has to be asked. */
  function fillCards(): void {
    const { shown, view } = current();
    for (const { id, cover, kind, source } of shown.nodes) {
      const url = covers.known(cover);
      const card = cardOf(id);
      if (!card) continue;
      if (url) showCover(card.querySelector('.biblio-cover')!, url);
      if (view.preset.withStatus && kind !== 'author' && source) void showStatus(card, source);
    }
  }

  async function showStatus(card: HTMLElement, source: LibrarySource): Promise<void> {
    const badge = card.querySelector<HTMLElement>('.biblio-card-status')!;
    try {
      const status = digestStatus(await countNotes(source));
      badge.dataset.statusId = status;
      badge.classList.add(`is-${status}`);
      badge.textContent = translate(`library.status.${status}`);
      badge.hidden = false;
    } catch {} // it stays hidden
  }

  function coverCame(ref: string): void {
    if (isDrawing) {
      if (isRedrawDue) return;
      isRedrawDue = true; // many come at once
      setTimeout(() => {
        isRedrawDue = false;
        redraw();
      }, REDRAW_DELAY_MS);
      return;
    }
    for (const { id, cover } of current().shown.nodes) {
      const box = cover === ref && cardOf(id)?.querySelector<HTMLElement>('.biblio-cover');
      if (box) showCover(box, covers.known(ref)!);
    }
  }
}
