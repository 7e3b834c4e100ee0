// The Studio: the pages and the code that the assistant made are shown, kept and found again here. A page
// is kept as soon as it is shown, code when the user says so. Neither ever runs.

import './panel.css';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import type { InlineQuestion } from '#base/ui/inline-prompt.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay, syncOverlay } from '#base/ui/overlays.ts';
import type { ArtifactSummary, PageSummary } from '#contract/channels/kivo.ts';
import { extractHtmlTitle, injectPreviewCsp } from '#features/rendering/common/preview-policy.ts';
import { copyToClipboard } from '#features/rendering/page/copy.ts';
import type { ChatArtifact } from '#vault/common/chat-note.ts';
import type { ChatMode } from '../chat/panel.ts';
import {
  type Artifact,
  artifactPath,
  type CodeArtifact,
  mergeArtifactLists,
  PAGE_SLUG_RE,
  slugifyPageName,
} from './artifacts.ts';
import { type CardMenuEntry, createPageCardMenu, type MenuPlace } from './card-menu.ts';
import { createCodeView } from './code-view.ts';
import { createPagesGallery } from './gallery.ts';
import { createStudioHead } from './head.ts';
import { createScreenShare } from './screen-share.ts';
import type { StudioShelf } from './shelf.ts';
import { createWarning } from './warning.ts';

export interface KivoPagesPanelOptions {
  shelf: StudioShelf;
  chat: StudioChat;
  /** Null when there is no answer. */
  askText(question: InlineQuestion): Promise<string | null>;
  /** It wants to be seen before the other windows. */
  onOpen?(): void;
}

/** The conversation that may share the screen. */
export interface StudioChat {
  isOpen(): boolean;
  mode(): ChatMode;
  /** Opens it there, or moves it. */
  setMode(mode: ChatMode): void;
}

type Shown =
  ({ kind: 'page'; slug: string; html: string } | ({ kind: 'code' } & CodeArtifact)) | null;

export function createKivoPagesPanel({ shelf, chat, askText, onOpen }: KivoPagesPanelOptions) {
  const el = createElement(`
    <aside id="kivo-pages-panel" class="np-panel tx-sheet" data-i18n-aria-label="kivoPages.title">
      <div class="np-body">
        <nav class="np-list" data-i18n-aria-label="kivoPages.artifacts"><div class="np-list-items"></div></nav>
        <div class="np-viewer">
          <iframe class="np-frame" sandbox="" data-i18n-title="kivoPages.frame"></iframe>
          <div class="np-gal-host"></div>
        </div>
      </div>
      <footer class="np-footer tx-foot">
        <div class="np-code-actions">
          <button type="button" class="np-copy btn-secondary" data-i18n="kivoPages.copy"></button>
          <button type="button" class="np-save-code btn-primary" data-i18n="kivoPages.saveCode"></button>
        </div>
      </footer>
    </aside>`);
  const part = <Kind extends HTMLElement>(name: string) => el.querySelector<Kind>(`.np-${name}`)!;
  const frame = part<HTMLIFrameElement>('frame');
  const codeView = createCodeView();
  const menu = createPageCardMenu();
  const screen = createScreenShare(chat);
  const [saveWarning, listWarning, openWarning] = [
    createWarning('np-warn'),
    createWarning('np-list-warn'),
    createWarning('np-open-warn'),
  ];
  const head = createStudioHead({
    onRename: (name) => shown?.kind === 'page' && void rename(shown.slug, name),
    onExport: () => void exportShown(),
    onClose: close,
  });
  el.prepend(head.dom);
  part('viewer').append(codeView.dom);
  part('footer').prepend(saveWarning.dom, listWarning.dom, openWarning.dom);
  document.body.append(el);

  let isOpen = false;
  let shown: Shown = null;
  let pages: readonly PageSummary[] = [];
  let codeFiles: readonly ArtifactSummary[] = [];
  let isStale = false;
  let latestRefresh = 0;
  let latestSave = 0;

  part('copy').addEventListener('click', () => void copyShown());
  part('save-code').addEventListener('click', () => void saveCode());
  const subscriptions = [
    registerOverlay({
      el,
      close,
      isOpen: () => isOpen && (!screen.isShared() || el.contains(document.activeElement)),
      onEscape: head.stopRename,
    }),
    registerRelocalizer(() => {
      present();
      renderLists();
    }),
  ];
  present();

  return {
    el,
    isOpen: () => isOpen,
    /** Shows what is kept, or goes on with what was shown. */
    open: () => place('browse'),
    /** A page arrives. */
    show: (html: string, slug: string) => showPage(html, slug, 'arrival'),
    /** Code arrives. */
    showCode: (code: CodeArtifact) => showCode(code, 'arrival'),
    /** Shows something kept, as if it arrived; all that is kept when it is gone. */
    async reopen(artifact: ChatArtifact): Promise<void> {
      const kept =
        'slug' in artifact
          ? ({ kind: 'page', id: artifact.slug } as const)
          : ({ kind: 'code', id: artifact.filename } as const);
      if (!(await showKept(kept, 'arrival'))) place('browse');
    },
    close,
    destroy(): void {
      close();
      for (const unsubscribe of subscriptions) unsubscribe();
      head.destroy();
      menu.destroy();
      el.remove();
    },
  };

  function showPage(html: string, slug: string, way: Way): void {
    const isSame = isOpen && shown?.kind === 'page' && shown.slug === slug;
    shown = { kind: 'page', slug, html };
    frame.srcdoc = injectPreviewCsp(html);
    present();
    if (!isSame) place(way);
    void savePage();
  }

  function showCode(code: CodeArtifact, way: Way): void {
    shown = { kind: 'code', ...code };
    latestSave++;
    head.showSaved(null);
    saveWarning.hide();
    present();
    place(way);
  }

  /** False when it cannot be read. */
  async function showKept({ kind, id }: Pick<Artifact, 'kind' | 'id'>, way: Way): Promise<boolean> {
    const text = await readKept({ kind, id });
    if (text === undefined) return false;
    if (kind === 'page') showPage(text, id, way);
    else showCode({ code: text, filename: id }, way);
    return true;
  }

  async function readKept({
    kind,
    id,
  }: Pick<Artifact, 'kind' | 'id'>): Promise<string | undefined> {
    if (kind === 'page') {
      const page = await shelf.open(id);
      return page.ok ? page.html : undefined;
    }
    const file = await shelf.openCode(id);
    return file.ok ? file.code : undefined;
  }

  async function openArtifact(artifact: Artifact): Promise<void> {
    openWarning.hide();
    if (await showKept(artifact, 'navigation')) return;
    const text = translate('kivoPages.open.failed', { name: artifact.title });
    openWarning.show(text, () => openArtifact(artifact));
  }

  /** What is shown, and its name. */
  function present(): void {
    head.stopRename();
    el.classList.toggle('np-empty', shown === null);
    el.classList.toggle('np-mode-preview', shown?.kind !== 'code');
    el.classList.toggle('np-mode-code', shown?.kind === 'code');
    if (shown?.kind === 'code') codeView.show(shown);
    head.show(
      shown?.kind === 'page'
        ? { title: extractHtmlTitle(shown.html) || shown.slug, slug: shown.slug }
        : shown && { title: shown.filename },
    );
  }

  function place(way: Way): void {
    if (!(way === 'navigation' && isOpen)) {
      if (way === 'arrival' && chat.isOpen() && chat.mode() !== 'embed') screen.share();
      else screen.leave();
      isOpen = true;
      el.classList.add('on');
      onOpen?.();
      syncOverlay(el);
    }
    void refresh();
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    openWarning.hide();
    el.classList.remove('on');
    head.stopRename();
    menu.close();
    screen.end();
  }

  async function savePage(): Promise<void> {
    if (shown?.kind !== 'page') return;
    const turn = ++latestSave;
    const { ok } = await shelf.save(shown.slug, shown.html);
    if (turn !== latestSave) return;
    showSaveResult(ok, savePage);
    if (ok) void refresh();
  }

  async function saveCode(): Promise<void> {
    if (shown?.kind !== 'code') return;
    const turn = ++latestSave;
    const { ok } = await shelf.saveCode(shown.filename, shown.code);
    if (turn !== latestSave) return;
    showSaveResult(ok, saveCode);
    if (!ok) return;
    eventBus.emit('toast:success', { message: translate('kivoPages.saved') });
    void refresh();
  }

  function showSaveResult(isSaved: boolean, retry: () => unknown): void {
    const now = new Date();
    const time = now.toLocaleTimeString(currentLocale(), { hour: '2-digit', minute: '2-digit' });
    head.showSaved(isSaved ? translate('kivoPages.savedAt', { time }) : null);
    if (isSaved) saveWarning.hide();
    else saveWarning.show(translate('kivoPages.saveFailed'), retry);
  }

  async function refresh(): Promise<void> {
    const turn = ++latestRefresh;
    const [pageList, codeList] = await Promise.all([shelf.list(), shelf.listCode()]);
    if (turn !== latestRefresh) return;
    if (pageList.ok) pages = pageList.pages;
    if (codeList.ok) codeFiles = codeList.artifacts;
    isStale = !pageList.ok || !codeList.ok;
    renderLists();
  }

  function renderLists(): void {
    const artifacts = mergeArtifactLists(pages, codeFiles);
    if (isStale) {
      const state = artifacts.length > 0 ? 'stale' : 'unavailable';
      listWarning.show(translate(`kivoPages.list.${state}`), refresh);
    } else listWarning.hide();
    const options = {
      onOpen: (artifact: Artifact) => void openArtifact(artifact),
      onMenu: openMenu,
      read: readKept,
      isUnavailable: isStale,
    };
    part('list-items').replaceChildren(createPagesGallery(artifacts, options));
    part('gal-host').replaceChildren(
      createPagesGallery(artifacts, { ...options, onCreate: screen.share }),
    );
  }

  function openMenu(artifact: Artifact, place: MenuPlace): void {
    const entry = (id: string, run: () => unknown): CardMenuEntry => {
      return { id, label: translate(`kivoPages.${id}`), isDangerous: id === 'delete', run };
    };
    const isPage = artifact.kind === 'page';
    const entries = [
      ...(isPage ? [entry('rename', () => askNewName(artifact.id))] : []),
      entry('export', () => exportArtifact(artifact, () => readKept(artifact))),
      ...(isPage ? [entry('delete', () => remove(artifact))] : []),
    ];
    menu.open(entries, place);
  }

  async function askNewName(slug: string): Promise<void> {
    const name = await askText({
      title: translate('kivoPages.renameTitle'),
      value: slug,
      placeholder: translate('kivoPages.slugPlaceholder'),
      okLabel: translate('kivoPages.rename'),
    });
    if (name !== null) await rename(slug, name);
  }

  async function rename(from: string, name: string): Promise<void> {
    const to = slugifyPageName(name);
    if (to === '' || to === from) return;
    if (!PAGE_SLUG_RE.test(to)) return complain('renameInvalid');
    const answer = await shelf.rename(from, to);
    if (!answer.ok) return complain(answer.error === 'slug_taken' ? 'renameTaken' : 'renameFailed');
    if (shown?.kind === 'page' && shown.slug === from) shown = { ...shown, slug: to };
    present();
    await refresh();
  }

  async function remove({ id, title }: Artifact): Promise<void> {
    const isSure = await askToConfirm({
      title: translate('kivoPages.deleteTitle'),
      body: translate('kivoPages.deleteBody', { name: title }),
      okLabel: translate('kivoPages.delete'),
    });
    if (!isSure) return;
    const { ok } = await shelf.remove(id);
    if (!ok) return complain('deleteFailed');
    if (shown?.kind === 'page' && shown.slug === id) {
      shown = null;
      latestSave++;
      frame.removeAttribute('srcdoc');
      head.showSaved(null);
      saveWarning.hide();
      present();
    }
    await refresh();
  }

  async function exportShown(): Promise<void> {
    if (shown?.kind === 'page') {
      const { slug, html } = shown;
      await exportArtifact({ kind: 'page', id: slug, title: slug }, () => html);
    } else if (shown) {
      const { filename, code } = shown;
      await exportArtifact({ kind: 'code', id: filename, title: filename }, () => code);
    }
  }

  /** Shows the file; where there is none to show, its text goes to the clipboard. */
  async function exportArtifact(
    artifact: Pick<Artifact, 'kind' | 'id' | 'title'>,
    read: () => string | undefined | Promise<string | undefined>,
  ): Promise<void> {
    if ((await shelf.reveal(artifactPath(artifact))).ok) {
      eventBus.emit('toast:success', { message: translate('kivoPages.revealed') });
      return;
    }
    const text = await read();
    if (text !== undefined) return copy(text);
    const message = translate('kivoPages.open.failed', { name: artifact.title });
    eventBus.emit('toast:error', { message });
  }

  async function copyShown(): Promise<void> {
    if (shown?.kind === 'code') await copy(shown.code);
  }
}

/** What is asked for by hand keeps its place; what the assistant brings may share the screen. */
type Way = 'browse' | 'arrival' | 'navigation';

async function copy(text: string): Promise<void> {
  if (await copyToClipboard(text)) {
    eventBus.emit('toast:success', { message: translate('kivoPages.copied') });
  } else eventBus.emit('toast:error', { message: translate('ui.copyFailed') });
}

function complain(failure: string): void {
  eventBus.emit('toast:error', { message: translate(`kivoPages.${failure}`) });
}
