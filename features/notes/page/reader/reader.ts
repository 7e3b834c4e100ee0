// The side panel in which notes are shown: one at a time, chosen among those that are open.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { followRenamedTitle, rebasePath } from '#vault/common/paths/entries.ts';
import { linkTo } from '#vault/page/link-names.ts';
import { restoreDrafts } from '#vault/page/open-notes/open-notes.ts';
import { createNoteHost, type NoteHostOptions } from '../note/host.ts';
import { selectedRange } from '../note/selection-bar.ts';
import { services } from '../note/services.ts';
import { renderBreadcrumb, renderFootnote, renderLinks } from './aids.ts';
import { createReaderFoot, createReaderLayout } from './chrome.ts';
import { createCopyNoteMenu } from './copy-menu.ts';
import { createReaderFrame } from './frame.ts';
import { createReaderMenu } from './more-entries.ts';
import { createPassageRevealer } from './passage.ts';
import { createNoteToc } from './toc.ts';
import { createViewStateMemory } from './view-state.ts';
import './reader.css';

export interface NoteReaderOptions extends NoteHostOptions {
  /** The address of a note's page; without it a link to a note is a wikilink. */
  noteLink?(id: string): string | null;
}

export type NoteReader = ReturnType<typeof createNoteReader>;

export function createNoteReader(options: NoteReaderOptions) {
  const { nodeById, readOnly = false, noteLink, additions } = options;
  const frame = createReaderFrame();
  const { root, modal, content, crumb, head } = frame;
  document.body.append(root);
  let hasText = false;

  const host = createNoteHost(options, {
    id: 'note',
    frame,
    cursorFor: (id) => memory.cursorFor(id),
    onEditorChange: () => toc.noteEdited(),
    onLeaveEditor() {
      const id = host.getCurrentId();
      if (id !== null) memory.save(id);
    },
    onOpen: () => layout.opened(),
    onHide() {
      layout.closed();
      toc.clear();
      menu.close();
      near?.hide();
    },
    onShow() {
      keepIfWritten();
      setHasText(false);
    },
    onCurrent(id, previous) {
      if (previous !== null) memory.save(previous);
      menu.close();
      menu.syncValidate();
      showCrumb();
      eventBus.emit('note:opened', { id });
    },
    onLoaded(id, isRead) {
      setHasText(isRead);
      showLinks();
      if (isRead) near?.show(id);
      else near?.hide();
    },
    onRead: (id) => memory.restore(id),
    onLeave: leave,
    onAfterRender() {
      toc.showReading();
      showFootnote();
    },
    onModeChange(mode) {
      if (mode === 'read') showFootnote();
      else if (surface.isLiveEditing()) toc.showEditing();
      else toc.clear();
    },
    onWritten: keepIfWritten,
    showNotice(message) {
      if (message === null) {
        showCrumb();
        return;
      }
      crumb.innerHTML = `${iconHtml('warn')} ${escapeHtml(message)}`;
      crumb.classList.add('zr-crumb--error');
      root.style.setProperty('--note-notice', `${crumb.offsetHeight}px`); // the search stands below it
    },
    goBack,
  });
  const { surface, navigate, getCurrentId: currentId } = host;
  const fresh = services.reader;
  const toc = createNoteToc({
    body: frame.body,
    content,
    surface,
    onChange: () => menu.syncButton(),
  });
  const menu = createReaderMenu({
    readOnly,
    modal,
    currentId,
    surface,
    toc,
    layout: () => layout,
    onValidated: (id) => void surface.load(id).then(showFootnote),
    publishEntries: additions?.publishEntries,
  });
  const layout = createReaderLayout({
    root,
    handle: frame.handle,
    isOpen: host.isOpen,
    onChange: () => menu.syncButton(),
  });
  const foot = createReaderFoot(frame.foot, () => hasText);
  const near = additions?.mountNearNotes?.(frame.footBody, {
    openNote: (id) => navigate(id, true),
  });
  const memory = createViewStateMemory({
    root,
    content,
    currentId,
    loadedId: host.getLoadedId,
    cursor: surface.getCursor,
  });
  const copyMenu = createCopyNoteMenu({
    getMarkdown: surface.getMarkdown,
    getLink() {
      const id = currentId();
      return id && (noteLink ? noteLink(id) : linkTo(id));
    },
    linkKind: noteLink ? 'url' : 'wiki',
  });
  const revealPassage = createPassageRevealer({
    currentId,
    contentEl: () => content,
  });

  if (!readOnly) {
    void restoreDrafts().catch((error) => console.warn('[notes] drafts', error));
  }
  head.append(copyMenu.button, copyMenu.popover, menu.button, menu.popover);
  layout.apply();
  bind();

  return {
    open: host.open,
    close: host.close,
    stepAside: host.stepAside,
    isOpen: host.isOpen,
    isEditing: host.isEditing,
    getCursor: host.getCursor,
    getCurrentId: currentId,
    getMarkdown: surface.getMarkdown,
    /** What is being written in a note, if it is. */
    getDraft: (id: string) =>
      isCurrent(id) && surface.getMode() === 'edit' ? surface.getMarkdown() : null,
    refreshIfShown: async (id: string): Promise<void> => {
      if (isCurrent(id)) await surface.load(currentId()!, { readOnlyRefresh: true });
    },
    flushIfShown: async (id: string): Promise<void> => {
      if (isCurrent(id)) await surface.flush();
    },
    applyExternalEdit: (id: string, before: string, after: string) =>
      isCurrent(id) ? surface.applyExternalEdit(currentId()!, before, after) : 'not-editing',
    /** What is selected in the note that is read. */
    getSelectedText: () =>
      (surface.getMode() === 'read' && selectedRange(content)?.toString().trim()) || null,
    /** What is selected in the editor of this note; false when nothing is. */
    visualizeChosen: (id: string) => host.isOpen() && isCurrent(id) && surface.visualizeChosen(),
    visualize(passage?: string | null) {
      if (!host.isOpen() || currentId() === null || !surface.canVisualize()) {
        return 'unavailable';
      }
      if (passage) return surface.visualizePassage(passage);
      surface.visualize();
      return 'started';
    },

    getTabs: host.getTabs,
    activeTabId: host.activeTabId,
    selectTab: host.selectTab,
    closeTab: host.closeTab,
    letGo: host.letGo,
    follow: host.follow,
    exitFullscreen: layout.exitFullscreen,
  };

  function goBack(): void {
    const id = host.previous();
    if (id !== undefined && nodeById.has(id)) navigate(id, false);
    else host.close();
  }

  function leave(id: string): void {
    if (id === currentId()) keepIfWritten();
    if (fresh.isFreshNote(id)) eventBus.emit('note:instant-leave', { id });
  }

  function hasContent(): boolean {
    return !fresh.isEmptyNoteContent(surface.getMarkdown() ?? '');
  }

  /** A note that was just made vanishes when it is left, unless something was written in it. */
  function keepIfWritten(): void {
    const id = currentId();
    if (id === null || !fresh.isFreshNote(id)) return;
    if (surface.currentId === id && hasContent()) fresh.forgetFreshNote(id);
  }

  function setHasText(next: boolean): void {
    hasText = next;
    foot.sync();
  }

  function showLinks(): void {
    const node = nodeById.get(currentId() ?? '');
    renderLinks(frame.meta, hasText ? node : undefined, nodeById);
    showFootnote();
  }

  function showFootnote(): void {
    const node = nodeById.get(currentId() ?? '');
    if (hasText) renderFootnote(frame.footnote, content, node, nodeById);
    else frame.footnote.hidden = true;
  }

  function showCrumb(): void {
    crumb.classList.remove('zr-crumb--error');
    root.style.removeProperty('--note-notice');
    renderBreadcrumb(crumb, currentId(), {
      onPick: (path) => eventBus.emit('tree:focus-folder', { path }),
    });
  }

  function isCurrent(id: string): boolean {
    return currentId()?.normalize('NFC') === id.normalize('NFC');
  }

  function bind(): void {
    frame.back.addEventListener('click', goBack);
    frame.meta.addEventListener('click', (event) => {
      const chip = (event.target as Element).closest<HTMLButtonElement>('.zr-chip');
      if (chip) navigate(chip.value, true);
    });
    root.addEventListener('click', host.close); // beside the sheet
    eventBus.on('provenance:updated', menu.syncValidate);
    eventBus.on('graph:changed', () => {
      const isInUse = frame.meta.contains(document.activeElement);
      const loadedId = host.getLoadedId();
      if (loadedId !== null && loadedId === currentId() && !isInUse) showLinks();
    });
    const chips = () => frame.meta.querySelectorAll<HTMLButtonElement>('.zr-chip');
    eventBus.on('note:title-changed', ({ id, title }) => {
      for (const chip of chips()) if (chip.value === id && title) chip.textContent = title;
    });
    // The graph hears of it seconds later.
    onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
      for (const chip of chips()) {
        const path = rebasePath(chip.value, oldPath, newPath);
        if (path === undefined) continue;
        chip.textContent = followRenamedTitle(chip.textContent, chip.value, path)!;
        chip.value = chip.title = path;
      }
    });
    eventBus.on('language-changed', () => {
      showCrumb();
      showFootnote();
    });
    eventBus.on('reader:reveal-passage', revealPassage);
  }
}
