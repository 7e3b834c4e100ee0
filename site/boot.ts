// Puts the page of a published site together, from its files alone.

import { eventBus } from '#base/page/event-bus.ts';
import { setLanguage, translate } from '#base/page/i18n.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { currentTheme, setTheme, type Theme, watchThemeAttribute } from '#base/page/theme.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { installTooltips } from '#base/ui/tooltips.ts';
import type { FrameProbe } from '#features/graph/page/mount.ts';
import { createNoteReader } from '#features/notes/page/reader/reader.ts';
import { createFolderTree } from '#features/tree/page/sidebar.ts';
import { setVaultMediaResolver } from '#vault/common/links/media-paths.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import { createWebBridge } from './bridge.ts';
import { mountReaderChrome } from './chrome.ts';
import { chooseHomeNote } from './home-note.ts';
import { createNavigation, isNarrowScreen } from './navigation.ts';
import { withPageAddresses } from './note-links.ts';
import { foldQuizAnswers } from './quizzes.ts';
import { pageUrl } from './routing.ts';
import { fetchSiteFile, loadPublishedSite, siteBaseUrl } from './site-loader.ts';
import { addTexts } from './texts.ts';
import { createUniverse, type UniverseStatus } from './universe.ts';

/** For checks of a running site. */
export interface ReaderProbe {
  ready: true;
  /** Milliseconds; -1 for what has not come yet. */
  bootMs: number;
  firstFrameMs: number;
  firstPaintSinceNavigationMs: number;
  probe(): FrameProbe | null;
  renders(): number;
  /** Notes read so far. */
  reads(): number;
  graph(): UniverseStatus;
}

declare global {
  var __orvaneReader: ReaderProbe | undefined;
}

const PICTURE = /^media\/a\d{5}\.png$/;

export async function bootWebReader(): Promise<void> {
  const start = performance.now();
  const base = siteBaseUrl();
  const { site, graph } = await loadPublishedSite(base);
  addTexts(site.lang, JSON.parse(await fetchSiteFile(base, `assets/texts-${site.lang}.json`)));
  setLanguage(site.lang);
  document.documentElement.lang = site.lang;
  const slugOf = new Map(site.notes.map(({ id, slug }) => [id, slug]));
  const pageOf = (id: string) => {
    const slug = slugOf.get(id);
    return slug && new URL(pageUrl(base, slug)).pathname;
  };
  const fetchText = async (file: string) =>
    withPageAddresses(await fetchSiteFile(base, file), pageOf);
  const { bridge, reads } = createWebBridge({ site, graph, fetchText });
  globalThis.orvane = bridge;
  setVaultMediaResolver((path) => (PICTURE.test(path) ? new URL(path, base).href : 'data:,'));

  document.body.classList.add('flat-mode');
  const theme = pickReaderTheme();
  document.body.dataset.theme = theme;
  watchThemeAttribute();
  setTheme(theme);
  printOnWhite();
  installTooltips();
  relocalizeMarkup();

  const nodeById = new Map(graph.nodes.map((node) => [node.id, node]));
  const homeId = chooseHomeNote([...nodeById.keys()], site.lang);
  const universe = createUniverse({
    ids: [...nodeById.keys()],
    openNote: (id) => navigation.openNote(id),
    onBackground() {
      if (!reader.isOpen()) return false;
      reader.close();
      return true;
    },
    onStatus() {
      if (universe.status() === 'ready') void timeFirstFrame();
      chrome.refresh();
    },
  });
  const navigation = createNavigation({
    base,
    idOf: new Map(site.notes.map(({ id, slug }) => [slug, id])),
    slugOf,
    homeId,
    isShown: (id) => nodeById.has(id),
    reader: () => reader,
    universe,
    onChange(): void {
      const note = navigation.isFrontPage() ? undefined : nodeById.get(reader.getCurrentId() ?? '');
      document.title = note ? `${note.title} — ${site.title}` : site.title; // as the pages themselves
      chrome.refresh();
    },
  });
  let chosenInTree = '';
  const tree = createFolderTree({
    notes: graph.nodes,
    readOnly: true,
    getVaultLabel: async () => site.title,
    onFocusFolder() {},
    onSelectNote(id) {
      chosenInTree = id;
      navigation.openNote(id);
      chosenInTree = '';
      if (isNarrowScreen()) tree.close();
    },
  });
  const reader = createNoteReader({
    nodeById,
    readOnly: true,
    additions: { mountEmbeds: foldQuizAnswers },
    onSelectLink: universe.select,
    noteLink: (id) => (id === reader.getCurrentId() ? navigation.currentUrl() : null),
  });
  const chrome = mountReaderChrome(document.getElementById('tx-chrome')!, {
    title: site.title,
    entries: graph.nodes.map(({ id, title }) => ({ id, title: title || id })),
    readText: (id) => bridge.vault!.readNote!(id),
    openNote: navigation.openNote,
    setView: navigation.setView,
    getView: navigation.view,
    getGraphStatus: universe.status,
    currentUrl: navigation.currentUrl,
    toggleTree: tree.toggle,
  });
  eventBus.on('note:opened', ({ id }) => {
    tree.setOpenNoteId(id);
    if (id && id !== chosenInTree && tree.isOpen()) showInTree(id);
    navigation.followReader(id);
  });
  eventBus.on('tree:focus-folder', ({ path }) => tree.focusFolder(path));
  navigation.start();
  showInTree(reader.getCurrentId() ?? homeId ?? '');
  window.addEventListener('popstate', navigation.followHistory);
  document.addEventListener('click', navigation.followLink, { capture: true }); // before the reader
  document.body.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !isNarrowScreen() || !tree.isOpen()) return;
    event.stopPropagation(); // the note below the list stays
    tree.close();
  });
  if (isNarrowScreen()) tree.close();

  const probe: ReaderProbe = {
    ready: true,
    bootMs: performance.now() - start,
    firstFrameMs: -1,
    firstPaintSinceNavigationMs: -1,
    probe: () => universe.view()?.probe() ?? null,
    renders: () => universe.view()?.renders() ?? 0,
    reads,
    graph: universe.status,
  };
  globalThis.__orvaneReader = probe;
  document.getElementById('loader')!.classList.add('gone');
  document.body.classList.add('zrw-ready');

  function showInTree(id: string): void {
    tree.focusFolder(parentPath(id));
    tree.showNote(id);
  }

  async function timeFirstFrame(): Promise<void> {
    probe.firstFrameMs = performance.now() - start;
    probe.firstPaintSinceNavigationMs = await new Promise(requestAnimationFrame);
  }
}

/** What the visitor chose here before, else what the computer prefers. */
export function pickReaderTheme(): Theme {
  const stored = readStoredString('THEME');
  if (stored === 'light' || stored === 'dark') return stored;
  return matchMedia('(prefers-color-scheme: light)').matches ? 'light' : 'dark';
}

/** Paper has no dark theme. */
function printOnWhite(): void {
  let shown: Theme = 'light';
  addEventListener('beforeprint', () => {
    shown = currentTheme();
    setTheme('light');
  });
  addEventListener('afterprint', () => setTheme(shown));
}

/** The page comes with a text for those who open it from a disk, where no script runs. */
export async function startWebReader(): Promise<void> {
  document.body.dataset.theme = pickReaderTheme();
  const status = document.querySelector('#loader .zl-status')!;
  status.textContent = '';
  const mark = createBrandMark({ className: 'zl-mark', partPrefix: 'zl' });
  document.querySelector('#loader .zl-inner')?.prepend(mark);
  try {
    await bootWebReader();
  } catch (error) {
    console.error('[orvane-reader]', error);
    status.textContent = translate('webReader.loadFailed');
  }
}
