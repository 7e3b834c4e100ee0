// The window of the library: all sources at a glance, and one of them in detail.

import './modal.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer, relocalizeMarkup } from '#base/page/relocalize.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { isTopWindow } from '#base/ui/windows/manager.ts';
import type {
  CorpusGraph,
  LibrarySource,
  LibraryViewNode,
  ViewGraph,
} from '../../common/corpus-graph.ts';
import {
  digestStatus,
  displayGraph,
  filterGraph,
  graphExtract,
  LIBRARY_KIND_COLOURS,
  LIBRARY_PRESETS,
  LIBRARY_SOURCE_KINDS,
  type LibraryMode,
  type LibraryView,
  libraryView,
} from '../../common/views.ts';
import { createCorpusCanvas, neighbourhoodOf } from '../graph/canvas.ts';
import type { LibraryOperations, SourceDetails } from '../operations.ts';
import { createAuthorPanel } from './author-panel.ts';
import { createCoverUrls } from './cover-urls.ts';
import { headerCount, legendMarkup, statisticsMarkup } from './figures.ts';
import { createForcesPanel, readLibraryForces } from './forces-panel.ts';
import { galleryElements, showCover } from './gallery.ts';
import { createSourceFacts, type SideContext } from './side-panel.ts';
import { createSourceForm, readCoverFile, saveErrorKey } from './source-form.ts';
import { createSourcePanel } from './source-panel.ts';

const REDRAW_DELAY_MS = 48;
/** More of them are no picture any more. */
const MOST_DRAWN = 200;
const NO_GRAPH: CorpusGraph = { nodes: [], edges: [] };
const MODES = ['graph', 'gallery'] as const;

export function createLibraryModal(operations: LibraryOperations) {
  const dom = createElement(`
    <div id="bibliotheque" class="tx-modal-root tx-fs biblio-root" hidden>
      <div class="tx-backdrop biblio-backdrop"></div>
      <div class="tx-modal biblio-modal" role="dialog" tabindex="-1" data-i18n-aria-label="library.title">
        <header class="biblio-header">
          <h2 data-i18n="library.title"></h2>
          <span class="biblio-count" data-slot="count" role="status">—</span>
          <button type="button" class="btn-ghost" data-slot="add-btn" data-i18n-title="library.addSource">${iconHtml('plus')}<span data-i18n="library.addSource"></span></button>
          <button type="button" class="btn-ghost" data-slot="forces-btn" data-i18n-title="library.forces.title">${iconHtml('settings')}<span data-i18n="library.forces.label"></span></button>
          <button type="button" class="ctl-close" data-slot="close" data-i18n-aria-label="library.close" data-i18n-title="library.closeTitle">${iconHtml('close')}</button>
        </header>
        <nav class="biblio-view">
          <div class="biblio-presets" data-slot="presets" role="tablist" data-i18n-aria-label="library.presetsAria"></div>
          <div class="ctl-seg" data-slot="modes" role="group" data-i18n-aria-label="library.modeAria">
            ${MODES.map((mode) => `<button type="button" class="ctl-seg-b" data-mode="${mode}" data-i18n="library.mode.${mode}" data-i18n-title="library.mode.${mode}Title"></button>`).join('')}
          </div>
        </nav>
        <div class="biblio-main">
          <div class="biblio-stage" data-slot="stage">
            <canvas data-slot="canvas"></canvas>
            <div class="biblio-gallery" data-slot="gallery" hidden></div>
            <div class="biblio-stats" data-slot="stats" hidden></div>
            <div class="biblio-legend" data-slot="legend"></div>
            <p class="biblio-loading" data-slot="loading" role="status"></p>
            <div class="biblio-add" data-slot="add" hidden></div>
          </div>
          <aside class="biblio-side" data-slot="side" hidden></aside>
        </div>
      </div>
    </div>`);
  const slot = <Kind extends HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  const [gallery, side, loading, presets] = [
    slot('gallery'),
    slot('side'),
    slot('loading'),
    slot('presets'),
  ];
  const [addButton, forcesButton, formSlot] = [slot('add-btn'), slot('forces-btn'), slot('add')];
  const forces = createForcesPanel((next) => canvas.setForces(next));
  slot('stage').append(forces);
  document.body.append(dom);

  let isOpen = false;
  let generation = 0;
  let graph = NO_GRAPH;
  let shown: ViewGraph = { nodes: [], edges: [] };
  let view: LibraryView = libraryView(readStoredJson<unknown>('BIBLIO_VIEW', null));
  let selected: string | null = null;
  /** What the graph shows of them. */
  let drawn: ViewGraph = shown;
  let form: ReturnType<typeof createSourceForm> | null = null;
  let isRedrawing = false;
  const covers = createCoverUrls(operations.resolveCover);
  const facts = createSourceFacts();
  const canvas = createCorpusCanvas(slot<HTMLCanvasElement>('canvas'), {
    forces: readLibraryForces(),
    onNodeClick: selectNode,
    onEdgeClick: ({ kind, a, b }) => (kind === 'tension' ? openTension(a, b) : selectNode(a)),
    onBackgroundClick: deselect,
    tooltipFor,
  });
  const sideContext: SideContext = {
    operations,
    covers,
    facts,
    openTension,
    selectSource,
    graph: () => graph,
    edit: (source) => void openForEdit(source),
    changeCover: (source, file) => void changeCover(source, file),
    close: deselect,
  };

  slot('close').addEventListener('click', close);
  dom.querySelector('.biblio-backdrop')!.addEventListener('click', close);
  addButton.addEventListener('click', () => {
    if (form && addButton.classList.contains('on')) closeForm();
    else openForm(null, { tags: [] });
  });
  forcesButton.addEventListener('click', () => showForces(forces.hidden !== false));
  presets.addEventListener('click', ({ target }) => {
    const id = (target as Element).closest<HTMLElement>('[data-preset]')?.dataset.preset;
    if (id) choosePreset(id);
  });
  presets.addEventListener('keydown', movePreset);
  slot('modes').addEventListener('click', ({ target }) => {
    const mode = (target as Element).closest<HTMLElement>('[data-mode]')?.dataset.mode;
    if (mode) chooseMode(mode as LibraryMode);
  });
  slot('legend').addEventListener('click', ({ target }) => {
    if (!(target as Element).closest('[data-act="kbd-gallery"]')) return;
    chooseMode('gallery');
    const card = gallery.querySelector<HTMLElement>('[aria-current]');
    (card ?? gallery.querySelector<HTMLElement>('.biblio-card'))?.focus();
  });
  gallery.addEventListener('click', ({ target }) => {
    const id = (target as Element).closest<HTMLElement>('[data-card]')?.dataset.card;
    if (id) selectNode(id);
  });
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
    if (!isOpen || !isTopWindow(dom)) return;
    event.preventDefault();
    if (form) closeForm();
    else if (!forces.hidden) showForces(false);
    else if (isSideOnTop() || side.contains(document.activeElement)) deselect();
    else close();
  });
  eventBus.on('biblio:refresh', () => {
    if (isOpen) void reload();
  });
  eventBus.on('biblio:close', close);
  getOrvane()?.vault?.onMediaChanged?.(() => {
    if (isOpen && view.mode === 'graph') feedCanvas(); // elements are shown anew by themselves
  });
  registerRelocalizer(() => {
    if (isOpen && graph.nodes.length > 0) {
      showFigures();
      showView();
    } else if (isOpen) void reload(); // it says why there is nothing
    for (const badge of dom.querySelectorAll<HTMLElement>('[data-status-id]')) {
      badge.textContent = translate(`library.status.${badge.dataset.statusId}`);
    }
  });
  return { open, close, isOpen: () => isOpen };

  function open(): void {
    if (isOpen) return;
    isOpen = true;
    dom.hidden = false;
    dom.classList.add('on');
    dom.querySelector<HTMLElement>('.biblio-modal')!.focus({ preventScroll: true });
    void reload();
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    canvas.stop();
    showForces(false);
    closeForm();
    dom.classList.remove('on');
    dom.hidden = true;
    if (!dom.classList.contains('biblio-view-mode')) return;
    dom.classList.remove('biblio-view-mode');
    eventBus.emit('biblio:back-to-dashboard', {});
  }

  async function reload(): Promise<void> {
    const turn = ++generation;
    hideSide();
    canvas.setFocus(null);
    // What is known stays until there is something newer.
    gallery.hidden ||= graph.nodes.length === 0;
    loading.hidden = graph.nodes.length > 0;
    loading.textContent = translate('library.loading');
    const built = await operations.buildGraph().catch((error) => {
      console.warn('[library] graph not built', error);
      return null;
    });
    if (turn !== generation || !isOpen) return;
    if (!built) {
      graph = NO_GRAPH;
      showView();
      loading.hidden = false;
      loading.textContent = translate('library.loadError');
      return;
    }
    graph = filterGraph(built, LIBRARY_SOURCE_KINDS);
    if (graph.nodes.length === 0) {
      loading.hidden = false;
      slot('count').textContent = translate('library.count.sourcesZero');
      loading.textContent = translate('library.empty.noSources');
      slot('stats').hidden = true;
      presets.replaceChildren();
    } else {
      loading.hidden = true;
      showFigures();
    }
    showView();
    const refs = graph.nodes.flatMap(({ cover }) => cover ?? []);
    const isWanted = () => turn === generation && isOpen;
    await covers.findAll(refs, coverCame, isWanted);
  }

  function showFigures(): void {
    slot('stats').innerHTML = statisticsMarkup(graph);
    presets.replaceChildren(
      ...LIBRARY_PRESETS.map(({ id }) =>
        createElement(
          `<button type="button" class="biblio-preset" role="tab" data-preset="${id}" data-i18n="library.preset.${id}"></button>`,
        ),
      ),
    );
    markView();
  }

  function markView(): void {
    for (const preset of presets.querySelectorAll<HTMLElement>('[data-preset]')) {
      const isOn = preset.dataset.preset === view.preset.id;
      preset.classList.toggle('on', isOn);
      preset.ariaSelected = String(isOn);
      preset.tabIndex = isOn ? 0 : -1;
      if (isOn) preset.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    }
    for (const mode of slot('modes').querySelectorAll<HTMLElement>('[data-mode]')) {
      mode.ariaPressed = String(mode.dataset.mode === view.mode);
    }
  }

  function showView(): void {
    markView();
    const hasSources = graph.nodes.length > 0;
    shown = displayGraph(graph, view.preset);
    // Where there is nothing to draw, the gallery says so.
    const isGraph = view.mode === 'graph' && (shown.nodes.length > 0 || !hasSources);
    forcesButton.hidden = !isGraph;
    if (!isGraph) showForces(false);
    slot('canvas').hidden = slot('legend').hidden = !isGraph || !hasSources;
    slot('stats').hidden = !isGraph || !hasSources;
    gallery.hidden = isGraph || !hasSources;
    if (!hasSources) {
      canvas.stop();
      return;
    }
    slot('count').textContent = headerCount(graph, shown, view.preset);
    if (isGraph) {
      slot('legend').innerHTML = legendMarkup(shown, MOST_DRAWN);
      relocalizeMarkup(slot('legend'));
      canvas.start();
      feedCanvas();
    } else {
      canvas.stop();
      showGallery();
    }
  }

  function saveView(next: LibraryView): void {
    view = next;
    writeStoredJson('BIBLIO_VIEW', { preset: view.preset.id, mode: view.mode });
  }

  /** With the mode that goes with it. */
  function choosePreset(id: string): void {
    saveView(libraryView({ preset: id }));
    hideSide();
    canvas.setFocus(null);
    showView();
  }

  function movePreset(event: KeyboardEvent): void {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const at = LIBRARY_PRESETS.indexOf(view.preset) + step + LIBRARY_PRESETS.length;
    choosePreset(LIBRARY_PRESETS[at % LIBRARY_PRESETS.length]!.id);
    presets.querySelector<HTMLElement>('.on')?.focus();
  }

  function chooseMode(mode: LibraryMode): void {
    if (mode === view.mode) return;
    saveView({ ...view, mode });
    showView();
  }

  function feedCanvas(): void {
    drawn = graphExtract(shown, MOST_DRAWN, selected);
    const nodes = drawn.nodes.map(({ id, title, kind, cover }) => ({
      id,
      label: title,
      colour: LIBRARY_KIND_COLOURS[kind],
      cover: covers.known(cover),
    }));
    canvas.setData(nodes, drawn.edges);
    markSelected();
  }

  function showGallery(): void {
    gallery.replaceChildren(...galleryElements(graph, shown, view.preset));
    markSelected();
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
      const counts = await operations.countNotes(source);
      const status = digestStatus(counts);
      badge.dataset.statusId = status;
      badge.classList.add(`is-${status}`);
      badge.textContent = translate(`library.status.${status}`);
      badge.hidden = false;
    } catch {} // it stays hidden
  }

  function cardOf(id: string): HTMLElement | null {
    return gallery.querySelector<HTMLElement>(`[data-card="${CSS.escape(id)}"]`);
  }

  function coverCame(ref: string): void {
    if (view.mode === 'graph') {
      if (isRedrawing) return;
      isRedrawing = true;
      setTimeout(() => {
        isRedrawing = false;
        if (isOpen && view.mode === 'graph') feedCanvas();
      }, REDRAW_DELAY_MS);
      return;
    }
    for (const { id, cover } of shown.nodes) {
      const box = cover === ref && cardOf(id)?.querySelector<HTMLElement>('.biblio-cover');
      if (box) showCover(box, covers.known(ref)!);
    }
  }

  function selectNode(id: string): void {
    const node = shown.nodes.find((node) => node.id === id);
    if (!node) return;
    selected = id;
    markSelected();
    showSide(
      node.kind === 'author'
        ? createAuthorPanel(node, shown, sideContext)
        : createSourcePanel(node.source ?? node.members[0]!, sideContext),
    );
  }

  function selectSource(source: LibrarySource): void {
    selected = source.id;
    markSelected();
    showSide(createSourcePanel(source, sideContext));
  }

  function markSelected(): void {
    if (view.mode === 'graph') {
      const isSelected = ({ id }: LibraryViewNode) => id === selected;
      if (shown.nodes.some(isSelected) && !drawn.nodes.some(isSelected)) {
        feedCanvas(); // it takes the place of another
        return;
      }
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

  function showSide(panel: HTMLElement): void {
    side.replaceChildren(panel);
    side.scrollTop = 0;
    side.hidden = false;
    // Beside the panel the covers stand in other rows.
    gallery.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }

  function hideSide(): void {
    selected = null;
    side.hidden = true;
    side.replaceChildren();
  }

  /** Where there is no room for both, it lies over the sources. */
  function isSideOnTop(): boolean {
    return !side.hidden && getComputedStyle(side).position === 'absolute';
  }

  function deselect(): void {
    if (selected === null) return;
    const card = gallery.querySelector<HTMLElement>('[aria-current]');
    const holdsKeys = side.contains(document.activeElement);
    hideSide();
    markSelected();
    if (holdsKeys) (card ?? dom.querySelector<HTMLElement>('.biblio-modal'))?.focus();
  }

  function openTension(a: string, b: string): void {
    const foldersOf = (id: string) => {
      const members = shown.nodes.find((node) => node.id === id)?.members ?? [];
      return members.length > 1 ? members.map(({ path }) => path) : (members[0]?.path ?? id);
    };
    eventBus.emit('tensions:open', { a: foldersOf(a), b: foldersOf(b) });
  }

  function tooltipFor(id: string): string {
    const node = shown.nodes.find((node) => node.id === id);
    if (!node) return '';
    const { title, kind, members } = node;
    if (kind === 'author')
      return `${title} · ${translatePlural('library.count.sources', members.length)}`;
    const tensions = shown.edges.filter(
      ({ kind, a, b }) => kind === 'tension' && (a === id || b === id),
    );
    return tensions.length > 0
      ? `${title} · ${translatePlural('library.count.tensions', tensions.length)}`
      : title;
  }

  function showForces(on: boolean): void {
    if (on) closeForm();
    forces.hidden = !on;
    forcesButton.classList.toggle('on', on);
    forcesButton.ariaExpanded = String(on);
  }

  function openForm(source: LibrarySource | null, details: SourceDetails): void {
    showForces(false);
    closeForm();
    const mine = createSourceForm({
      source,
      details,
      onClose: closeForm,
      async onSave(fields, cover) {
        if (source) await operations.update(source, fields);
        const id = source ? source.id : await operations.add(fields, cover);
        if (form === mine) closeForm(); // another may have been opened meanwhile
        facts.details.forget(id);
        facts.summaries.forget(id);
        const message = translate(`library.toast.source${source ? 'Updated' : 'Added'}`);
        eventBus.emit('toast:info', { message, sub: fields.title });
        await reload();
        if (!isOpen) return;
        if (!source && !shown.nodes.some((node) => node.id === id)) choosePreset('tout');
        selectNode(id);
      },
    });
    form = mine;
    addButton.classList.toggle('on', source === null);
    formSlot.replaceChildren(form.dom);
    formSlot.hidden = false;
    form.focus();
  }

  /** As the source stands now: what is not in the form is lost when it is saved. */
  async function openForEdit(source: LibrarySource): Promise<void> {
    try {
      const details = await operations.readForEdit(source);
      if (isOpen) openForm(source, details);
    } catch (error) {
      console.warn('[library] source not read', error);
      const message = translate(saveErrorKey(error));
      eventBus.emit('toast:error', { message, sub: source.title });
    }
  }

  function closeForm(): void {
    form?.destroy();
    form = null;
    formSlot.hidden = true;
    addButton.classList.remove('on');
  }

  async function changeCover(source: LibrarySource, file: File): Promise<void> {
    const sub = source.title;
    try {
      await operations.setCover(source, await readCoverFile(file));
    } catch (error) {
      console.warn('[library] cover not changed', error);
      eventBus.emit('toast:error', { message: translate('library.toast.coverFailed'), sub });
      return;
    }
    if (source.cover) covers.forget(source.cover);
    eventBus.emit('toast:info', { message: translate('library.toast.coverUpdated'), sub });
    await reload();
    selectNode(source.id);
  }
}
