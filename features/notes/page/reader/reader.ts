// The side panel in which notes are shown: one at a time, chosen among those that are open.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { focusManagedWindow, isTopWindow, relayoutWindows } from '#base/ui/windows/manager.ts';
import { noteBeginning } from '#features/rendering/common/pieces.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { baseName, rebasePath } from '#vault/common/paths/entries.ts';
import { editableName } from '#vault/page/drawing-titles.ts';
import { restoreDrafts } from '#vault/page/open-notes/open-notes.ts';
import type { NoteAdditions } from '../note/additions.ts';
import { attachMediaDropZone } from '../note/media-drop.ts';
import type { NoteNodes } from '../note/note-lists.ts';
import { selectedRange } from '../note/selection-bar.ts';
import { services } from '../note/services.ts';
import { createNoteSurface, type SurfaceMode } from '../note/surface.ts';
import { makeTitleRenamable } from '../note/title-rename.ts';
import { createUnsavedMark } from '../note/unsaved-mark.ts';
import { renderBreadcrumb, renderFootnote, renderLinks } from './aids.ts';
import { createReaderFoot, createReaderLayout } from './chrome.ts';
import { createCopyNoteMenu } from './copy-menu.ts';
import { createReaderFrame } from './frame.ts';
import { readerKeyOf } from './keys.ts';
import { createReaderMenu } from './more-entries.ts';
import { createPassageRevealer } from './passage.ts';
import { markdownToPlainText } from './plain-text.ts';
import { createOpenTabs } from './tabs.ts';
import { createNoteToc } from './toc.ts';
import { createViewStateMemory } from './view-state.ts';
import './reader.css';

export interface NoteReaderOptions {
  /** Kept current by whoever owns it. */
  nodeById: NoteNodes;
  /** The reader has followed a link. */
  onSelectLink?(id: string): void;
  /** A link to a note that does not exist was followed. */
  onCreateNote?(target: string, from: string | null): void;
  /** Without it titles cannot be edited. */
  onRenameNote?(id: string, name: string): Promise<unknown>;
  /** The address of a note's page; without it a link to a note is a wikilink. */
  noteLink?(id: string): string | null;
  /** On a published site. */
  readOnly?: boolean;
  additions?: NoteAdditions | undefined;
}

export type NoteReader = ReturnType<typeof createNoteReader>;

const ERROR_MS = 4000;
const SAVED_MS = 700;

export function createNoteReader(options: NoteReaderOptions) {
  const { nodeById, readOnly = false, noteLink, additions } = options;
  const frame = createReaderFrame();
  const { root, modal, content, crumb, title, edit, head } = frame;
  document.body.append(root);
  let isOpen = false;
  let currentId: string | null = null;
  /** Set once the note is on screen, complete. */
  let loadedId: string | null = null;
  /** People press Ctrl+E while the note is still on its way. */
  let editsOnceLoaded = false;
  const tabs = createOpenTabs();
  const unsaved = createUnsavedMark(frame.dirty);
  let hasText = false;

  const surface = createNoteSurface({
    mount: content,
    nodeById,
    renderProperties: true,
    editProperties: !readOnly,
    clickToEdit: !readOnly,
    exitEditOnBlur: !readOnly,
    dblClickMarginToggle: !readOnly,
    readOnly,
    additions,
    collapseFrontmatter: true,
    toolbarHost: frame.tools,
    cursorFor: (id) => memory.cursorFor(id),
    closeHost: () => reader.close(),
    onSelectLink(id, heading) {
      navigate(id, true, heading);
      options.onSelectLink?.(id);
    },
    onCreateLink: (target) => options.onCreateNote?.(target, currentId),
    onAfterRender() {
      root.classList.toggle('zr-titled', content.querySelector(':scope > h1') !== null);
      toc.showReading();
      if (handOff) handOff.button.hidden = surface.isVisual();
    },
    onEditorChange: () => toc.noteEdited(),
    onModeChange: showMode,
    onLeaveEditor() {
      if (currentId !== null) memory.save(currentId);
    },
    onDirtyChange(dirty) {
      unsaved.show(dirty);
      keepIfWritten();
    },
    onSaved() {
      unsaved.calm();
      keepIfWritten();
      edit.classList.add('zr-saved-pulse');
      setTimeout(() => edit.classList.remove('zr-saved-pulse'), SAVED_MS);
    },
    onError(message) {
      unsaved.fail(message);
      crumb.innerHTML = `${iconHtml('warn')} ${escapeHtml(message)}`;
      crumb.classList.add('zr-crumb--error');
      root.style.setProperty('--note-notice', `${crumb.offsetHeight}px`); // the search stands below it
      setTimeout(showCrumb, ERROR_MS);
    },
  });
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
    currentId: () => currentId,
    surface,
    toc,
    layout: () => layout,
    onValidated: (id) => void surface.load(id).then(showFootnote),
    publishEntries: additions?.publishEntries,
  });
  const layout = createReaderLayout({
    root,
    handle: frame.handle,
    isOpen: () => isOpen,
    onChange: () => menu.syncButton(),
  });
  const foot = createReaderFoot(frame.foot, () => hasText);
  const near = additions?.mountNearNotes?.(frame.footBody, {
    openNote: (id) => navigate(id, true),
  });
  const memory = createViewStateMemory({
    root,
    content,
    currentId: () => currentId,
    loadedId: () => loadedId,
    cursor: surface.getCursor,
  });
  const copyMenu = createCopyNoteMenu({
    getMarkdown: surface.getMarkdown,
    getLink: () =>
      currentId && (noteLink ? noteLink(currentId) : `[[${basenameTitle(currentId)}]]`),
    linkKind: noteLink ? 'url' : 'wiki',
  });
  const handOff = readOnly
    ? undefined
    : additions?.createHandOffMenu?.({
        getCurrentId: () => currentId,
        getContentText: () => markdownToPlainText(noteBeginning(surface.getMarkdown() ?? '')),
        getTitle: (id) => nodeById.get(id)?.title || id,
        closeHost: () => reader.close(),
      });
  const revealPassage = createPassageRevealer({
    currentId: () => currentId,
    contentEl: () => content,
  });
  const renaming =
    options.onRenameNote && !readOnly ? makeRenamable(options.onRenameNote) : undefined;

  if (readOnly) edit.remove();
  else {
    attachMediaDropZone(root, { isOpen: () => isOpen, surface });
    void restoreDrafts().catch((error) => console.warn('[notes] drafts', error));
  }
  if (handOff) edit.before(handOff.button, handOff.popover);
  head.append(copyMenu.button, copyMenu.popover, menu.button, menu.popover);
  layout.apply();
  bind();

  const reader = {
    open(id: string, { edit: edits = false } = {}): void {
      if (isOpen && id === currentId) {
        focusManagedWindow('note');
        if (edits) startWriting(id);
        takeFocus();
        return;
      }
      if (currentId !== null) leave(currentId);
      tabs.open(id);
      appear(id, edits);
    },

    close(): void {
      if (!isOpen) return;
      disappear();
      tabs.clear();
      relayoutWindows();
    },

    /** Leaves the view, and keeps its tabs for `comeBack` or the next note that is opened. */
    stepAside(): void {
      if (!isOpen) return;
      tabs.rest(currentId);
      disappear();
      relayoutWindows();
    },
    comeBack(): void {
      const id = tabs.resume();
      if (!isOpen && id !== undefined) appear(id);
    },

    isOpen: () => isOpen,
    isEditing: () => surface.getMode() === 'edit',
    getCurrentId: () => currentId,
    getMarkdown: surface.getMarkdown,
    /** What is being written in a note, if it is. */
    getDraft: (id: string) =>
      isCurrent(id) && surface.getMode() === 'edit' ? surface.getMarkdown() : null,
    refreshIfShown: async (id: string): Promise<void> => {
      if (isCurrent(id)) await surface.load(currentId!, { readOnlyRefresh: true });
    },
    flushIfShown: async (id: string): Promise<void> => {
      if (isCurrent(id)) await surface.flush();
    },
    applyExternalEdit: (id: string, before: string, after: string) =>
      isCurrent(id) ? surface.applyExternalEdit(currentId!, before, after) : 'not-editing',
    /** What is selected in the note that is read. */
    getSelectedText: () =>
      (surface.getMode() === 'read' && selectedRange(content)?.toString().trim()) || null,
    /** What is selected in the editor of this note; false when nothing is. */
    visualizeChosen: (id: string) => isOpen && isCurrent(id) && surface.visualizeChosen(),
    visualize(passage?: string | null) {
      if (!isOpen || currentId === null || !surface.canVisualize()) {
        return 'unavailable';
      }
      if (passage) return surface.visualizePassage(passage);
      surface.visualize();
      return 'started';
    },

    getTabs: () =>
      tabs.list().map((id) => ({ id, label: nodeById.get(id)?.title || basenameTitle(id) })),
    activeTabId: () => currentId,
    selectTab(id: string): void {
      if (!tabs.has(id) || id === currentId) return;
      void show(id);
      relayoutWindows();
    },
    closeTab(id: string): void {
      if (!tabs.has(id)) return;
      leave(id);
      const next = tabs.close(id);
      if (next === undefined) reader.close();
      else if (id === currentId) void show(next);
      relayoutWindows();
    },
    /** Holds no file of the shown note until `follow`, while one goes on seeing it. */
    letGo: surface.letGo,
    /** Notes have new places: what is open stays open. */
    follow(from: string, to: string, edits = surface.getMode() === 'edit'): void {
      const id = currentId === null ? undefined : rebasePath(currentId, from, to);
      tabs.move(from, to);
      if (id !== undefined) void showMoved(id, edits);
      relayoutWindows();
    },
    exitFullscreen: layout.exitFullscreen,
  };
  return reader;

  function appear(id: string, edits = false): void {
    if (!isOpen) {
      isOpen = true;
      root.classList.add('on');
      layout.opened();
    }
    void show(id, { edits });
    focusManagedWindow('note');
    relayoutWindows();
    takeFocus(); // it may have been hidden behind another window
  }

  function disappear(): void {
    for (const id of tabs.list()) leave(id);
    surface.setMode('read');
    isOpen = false;
    root.classList.remove('on');
    layout.closed();
    toc.clear();
    menu.close();
    handOff?.close();
    near?.hide();
    setCurrent(null);
  }

  function navigate(id: string, remembers: boolean, heading?: string): void {
    if (currentId !== null && currentId !== id) leave(currentId);
    tabs.follow(id, currentId, remembers);
    takeFocus();
    void show(id, { heading });
    relayoutWindows();
  }

  /**
   * Whoever comes by keyboard, or from what the note lies on now, goes on in the note; else a click
   * leaves the focus where it is.
   */
  function takeFocus(): void {
    const focused = document.activeElement ?? document.body;
    const isLeft = focused === document.body || focused.matches(':focus-visible');
    if (isLeft || isCovered(focused)) surface.focus();
  }

  function isCovered(element: Element): boolean {
    const { x, y, width, height } = element.getBoundingClientRect();
    const onTop = document.elementFromPoint(x + width / 2, y + height / 2);
    return !root.contains(element) && root.contains(onTop);
  }

  function startWriting(id: string): void {
    const cursor = memory.cursorFor(id);
    surface.setMode('edit', cursor === undefined ? { cursorAtEnd: true } : { cursor });
  }

  function goBack(): void {
    const id = tabs.back();
    if (id !== undefined && nodeById.has(id)) navigate(id, false);
    else reader.close();
  }

  async function show(id: string, { edits = false, heading = '' } = {}): Promise<void> {
    keepIfWritten();
    surface.setMode('read');
    setCurrent(id);
    setHasText(false);
    showName(id);
    loadedId = null;
    editsOnceLoaded = edits;
    await surface.load(id);
    if (id !== currentId) return;
    loadedId = id;
    setHasText(surface.getMarkdown() !== null);
    edit.disabled = !hasText;
    showLinks();
    if (!hasText) {
      near?.hide();
      return;
    }
    near?.show(id);
    if (!editsOnceLoaded) {
      if (!surface.showHeading(heading)) memory.restore(id);
      return;
    }
    startWriting(id);
    if (fresh.consumeTitleFocus(id)) renaming?.start();
  }

  async function showMoved(id: string, edits: boolean): Promise<void> {
    surface.letGo();
    setCurrent(id);
    showName(id);
    await surface.follow(id);
    if (id !== currentId) return;
    loadedId = id;
    showLinks();
    near?.show(id);
    if (edits) startWriting(id);
  }

  function showName(id: string): void {
    if (!title.classList.contains('zr-title-editing')) {
      title.textContent = nodeById.get(id)?.title || baseName(id);
    }
    showCrumb();
  }

  function setCurrent(id: string | null): void {
    if (id === currentId) return;
    if (currentId !== null) memory.save(currentId);
    currentId = id;
    menu.close();
    menu.syncValidate();
    eventBus.emit('note:opened', { id });
  }

  function leave(id: string): void {
    if (id === currentId) keepIfWritten();
    if (fresh.isFreshNote(id)) eventBus.emit('note:instant-leave', { id });
  }

  function hasContent(): boolean {
    return !fresh.isEmptyNoteContent(surface.getMarkdown() ?? '');
  }

  /** A note that was just made vanishes when it is left, unless something was written in it. */
  function keepIfWritten(): void {
    if (currentId === null || !fresh.isFreshNote(currentId)) return;
    if (surface.currentId === currentId && hasContent()) fresh.forgetFreshNote(currentId);
  }

  function setHasText(next: boolean): void {
    hasText = next;
    foot.sync();
  }

  function showLinks(): void {
    const node = currentId === null ? undefined : nodeById.get(currentId);
    renderLinks(frame.meta, hasText ? node : undefined, nodeById);
    showFootnote();
  }

  function showFootnote(): void {
    const node = currentId === null ? undefined : nodeById.get(currentId);
    if (hasText) renderFootnote(frame.footnote, content, node, nodeById);
    else frame.footnote.hidden = true;
  }

  function showCrumb(): void {
    crumb.classList.remove('zr-crumb--error');
    root.style.removeProperty('--note-notice');
    renderBreadcrumb(crumb, currentId, {
      onPick: (path) => eventBus.emit('tree:focus-folder', { path }),
    });
  }

  function showMode(mode: SurfaceMode): void {
    const isEditing = mode === 'edit';
    root.classList.toggle('zr-editing', isEditing);
    edit.innerHTML = iconHtml(isEditing ? 'eye' : 'edit');
    edit.dataset.i18nTitle = isEditing ? 'notePane.read' : 'notePane.edit';
    edit.title = translate(edit.dataset.i18nTitle);
    if (!isEditing) showFootnote();
    else if (surface.isLiveEditing()) toc.showEditing();
    else toc.clear();
  }

  function isCurrent(id: string): boolean {
    return currentId !== null && currentId.normalize('NFC') === id.normalize('NFC');
  }

  function makeRenamable(rename: (id: string, name: string) => Promise<unknown>) {
    return makeTitleRenamable({
      el: title,
      getId: () => currentId,
      getName: () => editableName(currentId ?? '', nodeById.get(currentId ?? '')?.title),
      async rename(id, name) {
        fresh.forgetFreshNote(id);
        await rename(id, name);
      },
      onUnchanged: surface.focus,
    });
  }

  function bind(): void {
    frame.back.addEventListener('click', goBack);
    edit.addEventListener('click', (event) => {
      event.stopPropagation();
      surface.toggleMode();
    });
    frame.meta.addEventListener('click', (event) => {
      const chip = (event.target as Element).closest<HTMLButtonElement>('.zr-chip');
      if (chip) navigate(chip.value, true);
    });
    modal.addEventListener('click', (event) => event.stopPropagation());
    root.addEventListener('click', () => reader.close()); // beside the sheet
    document.addEventListener('keydown', onKey);
    eventBus.on('note:title-changed', ({ id, title: next }) => {
      const isTyping = title.classList.contains('zr-title-editing');
      if (id === currentId && !isTyping) title.textContent = next;
      if (tabs.has(id)) relayoutWindows();
    });
    eventBus.on('provenance:updated', menu.syncValidate);
    eventBus.on('graph:changed', () => {
      const isInUse = frame.meta.contains(document.activeElement);
      if (loadedId !== null && loadedId === currentId && !isInUse) showLinks();
    });
    eventBus.on('language-changed', () => {
      showCrumb();
      showFootnote();
    });
    eventBus.on('reader:reveal-passage', revealPassage);
  }

  function onKey(event: KeyboardEvent): void {
    if (!isOpen || event.defaultPrevented || event.isComposing) return;
    const key = readerKeyOf(event);
    if (!key || (readOnly && (key === 'toggle-edit' || key === 'find')) || !isTopWindow(root))
      return;
    event.preventDefault();
    if (key === 'back') goBack();
    else if (key === 'toggle-edit' && loadedId === null) editsOnceLoaded = !editsOnceLoaded;
    else if (key === 'toggle-edit') surface.toggleMode();
    else if (key === 'find') surface.find();
    else if (key === 'select-all') getSelection()?.selectAllChildren(content);
    else if (surface.getMode() === 'edit') surface.setMode('read');
    else reader.close();
  }
}
