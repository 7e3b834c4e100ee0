// What the reader's menu offers for the note that is shown.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import {
  getNoteFooterVisible,
  setNoteFooterVisible,
} from '#features/rendering/page/display-prefs.ts';
import { resolveOrigin } from '#vault/common/header/provenance.ts';
import { indexEntryAt } from '#vault/common/note-index/model.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import type { NoteAdditions } from '../note/additions.ts';
import { services } from '../note/services.ts';
import type { NoteSurface } from '../note/surface.ts';
import type { createReaderLayout } from './chrome.ts';
import {
  createMenuItem,
  createMoreMenu,
  setMenuItemChecked,
  setMenuItemText,
} from './more-menu.ts';
import type { NoteToc } from './toc.ts';

export interface ReaderMenuOptions {
  readOnly: boolean;
  modal: HTMLElement;
  currentId(): string | null;
  surface: NoteSurface;
  toc: NoteToc;
  layout(): ReturnType<typeof createReaderLayout>;
  /** The note was marked as reviewed. */
  onValidated(id: string): void;
  publishEntries?: NoteAdditions['publishEntries'] | undefined;
}

export function createReaderMenu(options: ReaderMenuOptions) {
  const { readOnly, modal, currentId, surface, toc, layout, onValidated } = options;
  const menu = createMoreMenu({ onBeforeOpen: prepare });
  let publishing: HTMLElement[] = [];
  const fullscreen = createMenuItem({
    key: 'fullscreen',
    icon: 'expand',
    title: '',
    checked: false,
  });
  const contents = createMenuItem({ key: 'toc', icon: 'doc', title: '' });
  const footer = createMenuItem({ key: 'footer', icon: 'link', title: '' });
  const visualize = createMenuItem({ key: 'visualize', icon: 'web', title: '' });
  const validate = createMenuItem({ key: 'validate', icon: 'check', title: '' });
  const history = createMenuItem({ key: 'history', icon: 'clock', title: '' });
  visualize.dataset.visualizeNote = '';
  validate.dataset.validateProvenance = '';
  validate.hidden = true;

  menu.popover.append(separator(), fullscreen, contents);
  if (!readOnly) menu.popover.append(footer, separator(), visualize, validate, history);
  fullscreen.addEventListener('click', () => layout().toggleFullscreen());
  contents.addEventListener('click', () => toc.togglePop());
  footer.addEventListener('click', () => setNoteFooterVisible(!getNoteFooterVisible()));
  visualize.addEventListener('click', () => surface.visualize());
  validate.addEventListener('click', () => void validateNote());
  history.addEventListener('click', () => {
    services.registry.writeHistory().catch(tellFailure);
  });
  if (readOnly) new ResizeObserver(syncButton).observe(modal);

  return {
    button: menu.button,
    popover: menu.popover,
    close: menu.close,
    /** The menu of a published site goes when it has nothing to offer. */
    syncButton,
    /** Notes written by the assistant ask to be looked at. */
    syncValidate(): void {
      const id = currentId();
      const isOffered = !readOnly && id !== null && originOf(id) === 'ai';
      validate.hidden = !isOffered;
      menu.setDot(isOffered);
    },
  };

  function refresh(): void {
    const isFullscreen = layout().isFullscreen();
    const isFootShown = getNoteFooterVisible();
    fullscreen.hidden = document.body.classList.contains('tx-view-hub');
    contents.hidden = !toc.exists() || toc.isRail();
    visualize.hidden = !surface.canVisualize();
    setMenuItemChecked(fullscreen, isFullscreen);
    const state = isFullscreen ? 'fullscreenOn' : 'fullscreenOff';
    name(fullscreen, 'noteReader.more.fullscreen', `noteReader.more.${state}`);
    name(contents, 'noteReader.toc.label', 'noteReader.more.tocSub');
    const toggle = isFootShown ? 'footerHide' : 'footerShow';
    name(footer, `noteReader.more.${toggle}`, 'noteReader.more.footerSub');
    name(visualize, 'visuals.picker.note', 'visuals.picker.noteSub');
    name(validate, 'noteReader.more.validate', 'noteReader.more.validateSub');
    name(history, 'registry.history', 'noteReader.more.historySub');
  }

  async function prepare(): Promise<void> {
    refresh();
    for (const entry of publishing) entry.remove();
    publishing = [];
    const path = currentId();
    if (path === null || !options.publishEntries) return;
    const entries = await options.publishEntries(path);
    if (path !== currentId()) return;
    publishing = entries;
    menu.popover.prepend(...publishing);
  }

  function syncButton(): void {
    if (!readOnly) return;
    refresh();
    menu.button.hidden = !menu.hasVisibleItems();
  }

  async function validateNote(): Promise<void> {
    const id = currentId();
    if (id === null) return;
    validate.disabled = true;
    try {
      await surface.flush();
      if (!(await services.registry.validateProvenance(id))) return;
      eventBus.emit('toast:success', { message: translate('registry.validated') });
      if (id !== currentId()) return;
      validate.hidden = true;
      menu.setDot(false);
      onValidated(id);
    } catch (error) {
      tellFailure(error);
    } finally {
      validate.disabled = false;
    }
  }
}

function name(item: HTMLElement, titleKey: string, subKey: string): void {
  setMenuItemText(item, translate(titleKey), translate(subKey));
}

function separator(): HTMLElement {
  const line = document.createElement('div');
  line.className = 'ctl-pop-sep';
  line.ariaHidden = 'true';
  return line;
}

function tellFailure(error: unknown): void {
  console.warn('[reader]', error);
  eventBus.emit('toast:error', { message: translate('registry.unavailable') });
}

/** As the note index has it, else as the note's place tells. */
function originOf(path: string): string {
  const manifest = getNoteIndexManifest();
  const entry = manifest && indexEntryAt(manifest, path);
  return entry?.origin ?? resolveOrigin(path);
}
