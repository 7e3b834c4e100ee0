// The Studio: the pages and the code that the assistant made are shown, kept and found again here. A page
// is kept as soon as it is shown, code when the user says so. Neither ever runs.

import { rejectPageProposal } from '#features/review/page/proposals/chat-tracker.ts';
import './panel.css';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay, syncOverlay } from '#base/ui/overlays.ts';
import { extractHtmlTitle, injectPreviewCsp } from '#features/rendering/common/preview-policy.ts';
import type { ChatArtifact } from '#vault/common/chat-note.ts';
import { focusOf } from '../cards/pass-focus.ts';
import { type ArtifactActionsOptions, copy, createArtifactActions } from './actions.ts';
import type { Artifact, ArtifactKey, CodeArtifact } from './artifacts.ts';
import { createPageCardMenu } from './card-menu.ts';
import { createCodeView } from './code-view.ts';
import { createStudioHead } from './head.ts';
import { createArtifactLists } from './lists.ts';
import { createScreenShare, type StudioChat } from './screen-share.ts';
import { createWarning } from './warning.ts';

export interface KivoPagesPanelOptions extends Pick<ArtifactActionsOptions, 'shelf' | 'askText'> {
  chat: StudioChat;
  /** It wants to be seen before the other windows. */
  onOpen?(): void;
}

type Shown =
  { kind: 'page'; slug: string; html: string } | ({ kind: 'code' } & CodeArtifact) | null;

/** What is asked for by hand keeps its place; what the assistant brings may share the screen. */
type Way = 'browse' | 'arrival' | 'navigation';

/** On the home page. */
const CARDS_OF_PAGES = ['digest', 'artefacts'];

export function createKivoPagesPanel({ shelf, chat, askText, onOpen }: KivoPagesPanelOptions) {
  const el = createElement(`
    <aside id="kivo-pages-panel" class="np-panel tx-sheet" tabindex="-1" data-i18n-aria-label="kivoPages.title">
      <div class="np-body">
        <nav class="np-list" data-no-tip data-i18n-title="kivoPages.artifacts" data-i18n-aria-label="kivoPages.artifacts"><div class="np-list-items"></div></nav>
        <div class="np-viewer">
          <iframe class="np-frame" data-no-tip sandbox="" data-i18n-title="kivoPages.frame"></iframe>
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
  let frame = part<HTMLIFrameElement>('frame');
  const codeView = createCodeView();
  const menu = createPageCardMenu();
  const screen = createScreenShare(chat);
  const [saveWarning, openWarning] = [createWarning('np-warn'), createWarning('np-open-warn')];
  const actions = createArtifactActions({
    shelf,
    askText,
    onRenamed(from, to) {
      if (isShown(from)) {
        shown = { ...shown, slug: to } as Shown;
        present();
      }
      void lists.refresh();
    },
    onRemoved(slug) {
      rejectPageProposal(slug);
      if (isShown(slug)) {
        const passFocus = focusOf(document.activeElement as HTMLElement);
        empty();
        passFocus(el); // the list beside it goes as well
      }
      void lists.refresh();
    },
  });
  const lists = createArtifactLists({
    shelf,
    side: part('list-items'),
    main: part('gal-host'),
    onOpen: (artifact) => void openArtifact(artifact),
    onMenu: (artifact, place) => menu.open(actions.menuOf(artifact), place),
    onCreate: screen.share,
  });
  const head = createStudioHead({
    onRename: (name) => shown?.kind === 'page' && void actions.rename(shown.slug, name),
    onExport: exportShown,
    onClose: close,
  });
  el.prepend(head.dom);
  part('viewer').append(codeView.dom);
  part('footer').prepend(saveWarning.dom, lists.warning, openWarning.dom);
  document.body.append(el);

  let isOpen = false;
  let shown: Shown = null;
  let latestSave = 0;
  /** Where the keyboard was before it came here: what arrives opens without it. */
  let cameFrom: HTMLElement | undefined;
  el.addEventListener('focusin', ({ relatedTarget: before }) => {
    if (before instanceof HTMLElement && !el.contains(before)) cameFrom = before;
  });

  part('copy').addEventListener('click', () => shown?.kind === 'code' && void copy(shown.code));
  part('save-code').addEventListener('click', () => void saveCode());
  const subscriptions = [
    registerOverlay({
      el,
      close,
      onEscape: head.cancelRename,
      isOpen: () => isOpen && (!screen.isShared() || el.contains(document.activeElement)),
    }),
    registerRelocalizer(() => {
      present();
      lists.render();
    }),
  ];
  present();

  return {
    el,
    isOpen: () => isOpen,
    /** Shows all that is kept, or goes on with what was shown. */
    open: browse,
    /** A page arrives. */
    show: (html: string, slug: string) => showPage(html, slug, 'arrival'),
    /** Code arrives. */
    showCode: (code: CodeArtifact) => showCode(code, 'arrival'),
    reopen,
    close,
    destroy(): void {
      close();
      for (const unsubscribe of subscriptions) unsubscribe();
      head.destroy();
      menu.destroy();
      el.remove();
    },
  };

  function browse(): void {
    place('browse');
    // Beside a page there is no room for the others here; the page itself is kept.
    if (shown?.kind === 'page' && !part('list').checkVisibility()) empty();
    el.focus();
  }

  /** One that is kept already is not written again: it would pass for a new one. */
  function showPage(html: string, slug: string, way: Way, isKept = false): void {
    const isSame = isOpen && isShown(slug);
    shown = { kind: 'page', slug, html };
    showDocument(injectPreviewCsp(html));
    present();
    if (!isSame) place(way);
    if (isKept) forgetSave();
    else void savePage();
  }

  function showCode(code: CodeArtifact, way: Way): void {
    shown = { kind: 'code', ...code };
    forgetSave();
    present();
    place(way);
  }

  function empty(): void {
    shown = null;
    showDocument('');
    forgetSave();
    present();
  }

  /** In a new frame: the browser leaves one blank that gets its page as it comes into view. */
  function showDocument(html: string): void {
    const next = frame.cloneNode() as HTMLIFrameElement;
    if (html) next.srcdoc = html;
    else next.removeAttribute('srcdoc');
    frame.replaceWith(next);
    frame = next;
  }

  /** Whether it is the page of this slug, or the code of this file. */
  function isShown(id: string): boolean {
    return (shown?.kind === 'page' ? shown.slug : shown?.filename) === id;
  }

  /** False when it cannot be read. */
  async function showKept(artifact: ArtifactKey, way: Way): Promise<boolean> {
    if (artifact.kind === 'page') {
      const page = await shelf.findPage(artifact.id);
      if (page) showPage(page.html, page.slug, way, true);
      return page !== undefined;
    }
    const code = await shelf.read(artifact);
    if (code !== undefined) showCode({ code, filename: artifact.id }, way);
    return code !== undefined;
  }

  /** Shows something kept, as if it arrived; all that is kept when it is gone. */
  async function reopen(artifact: ChatArtifact): Promise<void> {
    const key: ArtifactKey =
      'slug' in artifact
        ? { kind: 'page', id: artifact.slug }
        : { kind: 'code', id: artifact.filename };
    openWarning.hide();
    if ('code' in artifact && artifact.code !== undefined) {
      showCode({ code: artifact.code, filename: artifact.filename }, 'arrival');
      return;
    }
    if (await showKept(key, 'arrival')) return;
    browse();
    // Code of older conversations, that was never kept, may still be in view.
    if (!isShown(key.id)) warnUnopened(key.id, () => reopen(artifact));
  }

  async function openArtifact(artifact: Artifact): Promise<void> {
    openWarning.hide();
    const passFocus = focusOf(document.activeElement as HTMLElement);
    if (await showKept(artifact, 'navigation')) return passFocus(el);
    warnUnopened(artifact.title, () => openArtifact(artifact));
  }

  function warnUnopened(name: string, retry: () => unknown): void {
    openWarning.show(translate('kivoPages.open.failed', { name }), retry);
  }

  /** What is shown, and its name. */
  function present(): void {
    head.stopRename();
    el.classList.toggle('np-empty', shown === null);
    el.classList.toggle('np-mode-preview', shown?.kind !== 'code');
    el.classList.toggle('np-mode-code', shown?.kind === 'code');
    if (shown?.kind === 'code') codeView.show(shown);
    lists.mark(
      shown && { kind: shown.kind, id: shown.kind === 'page' ? shown.slug : shown.filename },
    );
    head.show(
      shown?.kind === 'page'
        ? { title: extractHtmlTitle(shown.html) || shown.slug, slug: shown.slug }
        : shown && { title: shown.filename },
    );
  }

  function place(way: Way): void {
    if (way !== 'navigation' || !isOpen) {
      if (way === 'arrival' && chat.isOpen() && chat.mode() !== 'embed') screen.share();
      else screen.leave();
      isOpen = true;
      el.classList.add('on');
      onOpen?.();
      syncOverlay(el);
    }
    void lists.refresh();
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    openWarning.hide();
    const hadFocus = el.contains(document.activeElement);
    el.classList.remove('on');
    if (hadFocus && cameFrom?.isConnected) cameFrom.focus({ preventScroll: true });
    head.stopRename();
    menu.close();
    screen.end();
  }

  async function savePage(): Promise<void> {
    if (shown?.kind === 'page') await keep(shelf.save(shown.slug, shown.html), savePage);
  }

  async function saveCode(): Promise<void> {
    if (shown?.kind !== 'code') return;
    if (!(await keep(shelf.saveCode(shown.filename, shown.code), saveCode))) return;
    eventBus.emit('toast:success', { message: translate('kivoPages.saved') });
  }

  /** Says how the saving went, unless something else was shown or saved meanwhile. */
  async function keep(saving: Promise<{ ok: boolean }>, retry: () => unknown): Promise<boolean> {
    const turn = ++latestSave;
    const { ok } = await saving;
    if (ok) for (const id of CARDS_OF_PAGES) eventBus.emit('widget:refresh', { id });
    if (turn !== latestSave) return ok;
    const clock = { hour: '2-digit', minute: '2-digit' } as const;
    const time = new Date().toLocaleTimeString(currentLocale(), clock);
    head.showSaved(ok ? translate('kivoPages.savedAt', { time }) : null);
    if (ok) {
      saveWarning.hide();
      void lists.refresh();
    } else saveWarning.show(translate('kivoPages.saveFailed'), retry);
    return ok;
  }

  function forgetSave(): void {
    latestSave++;
    head.showSaved(null);
    saveWarning.hide();
  }

  function exportShown(): void {
    if (shown?.kind === 'page') {
      const { slug, html } = shown;
      void actions.exportArtifact({ kind: 'page', id: slug, title: slug }, html);
    } else if (shown) {
      const { filename, code } = shown;
      void actions.exportArtifact({ kind: 'code', id: filename, title: filename }, code);
    }
  }
}
