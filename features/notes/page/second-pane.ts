// A second note beside the reader: a window of its own, with tabs of its own.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import { focusManagedWindow, isTopWindow, relayoutWindows } from '#base/ui/windows/manager.ts';
import { noteBeginning } from '#features/rendering/common/pieces.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import { editableName } from '#vault/page/drawing-titles.ts';
import type { NoteAdditions } from './note/additions.ts';
import { attachMediaDropZone } from './note/media-drop.ts';
import type { NoteNodes } from './note/note-lists.ts';
import { createNoteSurface, type SurfaceMode } from './note/surface.ts';
import { makeTitleRenamable } from './note/title-rename.ts';
import { createUnsavedMark } from './note/unsaved-mark.ts';
import { readerKeyOf } from './reader/keys.ts';
import { markdownToPlainText } from './reader/plain-text.ts';
import { createOpenTabs } from './reader/tabs.ts';

export interface SecondNotePaneOptions {
  nodeById: NoteNodes;
  /** A link in the pane was followed. */
  onSelectLink?(path: string): void;
  /** A link that leads to no note was followed. */
  onCreateNote?(target: string, from: string | null): void;
  /** Without it the title cannot be edited. */
  onRenameNote?(path: string, name: string): unknown;
  /** Defaults to closing the pane. */
  onEscClose?(): void;
  onAfterClose?(): void;
  additions?: NoteAdditions | undefined;
}

const ERROR_MS = 4000;
const SAVED_MS = 700;

export function createSecondNotePane(options: SecondNotePaneOptions) {
  const { nodeById, onRenameNote } = options;
  const root = createElement(`
    <div id="note-pane-2" class="tx-modal-root np-root">
      <div class="np-modal tx-modal zr-modal" role="dialog" data-i18n-aria-label="notePane.aria">
        <div class="np-head tx-head">
          <span class="np-title tx-title zr-title"></span>
          <span class="tx-tag"></span>
          <div class="np-tools zr-tools" data-slot="tools"></div>
          <span class="np-dirty zr-dirty" data-slot="dirty" data-i18n-title="notePane.dirty" hidden>●</span>
          <button type="button" class="np-edit tx-btn" data-action="edit" data-i18n-title="notePane.edit" data-i18n-aria-label="notePane.edit">${iconHtml('edit')}</button>
        </div>
        <div class="np-body tx-body zr-body"><div class="zr-reading">
          <div class="zr-content" data-slot="content"></div>
        </div></div>
      </div>
    </div>`);
  const find = <Kind extends HTMLElement>(selector: string) => root.querySelector<Kind>(selector)!;
  const [modal, title, edit] = [find('.np-modal'), find('.np-title'), find('.np-edit')];
  const content = find('.zr-content');
  const unsaved = createUnsavedMark(find('.np-dirty'));
  document.body.append(root);

  const tabs = createOpenTabs();
  let currentId: string | null = null;
  let isOpen = false;

  const surface = createNoteSurface({
    mount: content,
    nodeById,
    renderProperties: true,
    editProperties: true,
    clickToEdit: true,
    exitEditOnBlur: true,
    dblClickMarginToggle: true,
    collapseFrontmatter: true,
    toolbarHost: find('.np-tools'),
    additions: options.additions,
    closeHost: () => pane.close(),
    onSelectLink(path, heading) {
      tabs.follow(path, currentId, false);
      show(path, heading);
      relayoutWindows();
      options.onSelectLink?.(path);
    },
    onCreateLink: (target) => options.onCreateNote?.(target, currentId),
    onAfterRender() {
      root.classList.toggle('zr-titled', content.querySelector(':scope > h1') !== null);
      if (handOff) handOff.button.hidden = surface.isVisual();
    },
    onModeChange: showMode,
    onDirtyChange(dirty) {
      unsaved.show(dirty);
    },
    onSaved() {
      unsaved.calm();
      edit.classList.add('zr-saved-pulse');
      setTimeout(() => edit.classList.remove('zr-saved-pulse'), SAVED_MS);
    },
    onError(message) {
      unsaved.fail(message);
      title.innerHTML = `${iconHtml('warn')} ${escapeHtml(message)}`;
      setTimeout(showTitle, ERROR_MS);
    },
  });

  const pane = {
    open(path: string): void {
      appear();
      tabs.open(path);
      show(path);
      focusManagedWindow('note-2');
      relayoutWindows();
      requestAnimationFrame(() => content.focus({ preventScroll: true }));
    },
    close(): void {
      if (!isOpen) return;
      tabs.clear();
      disappear();
    },
    /** Leaves the view, and keeps its tabs for `comeBack` or the next note that is opened. */
    stepAside(): void {
      if (!isOpen) return;
      tabs.rest(currentId);
      disappear();
    },
    comeBack(): void {
      const id = tabs.resume();
      if (isOpen || id === undefined) return;
      appear();
      currentId = id;
      if (surface.currentId === id) showTitle();
      else show(id);
      relayoutWindows();
    },
    isOpen: () => isOpen,
    has: (path: string) => tabs.has(path),
    getCurrentId: () => currentId,
    isEditing: () => surface.getMode() === 'edit',
    /** Holds no file of the shown note until `follow`, while one goes on seeing it. */
    letGo: surface.letGo,
    /** Notes have new places: what is open stays open. */
    follow(from: string, to: string, edits = surface.getMode() === 'edit'): void {
      const id = currentId === null ? undefined : rebasePath(currentId, from, to);
      tabs.move(from, to);
      if (id !== undefined) {
        surface.letGo();
        currentId = id;
        showTitle();
        void surface.follow(id).then(() => {
          if (edits && id === currentId) surface.setMode('edit');
        });
      }
      relayoutWindows();
    },
    getTabs: () => tabs.list().map((id) => ({ id, label: titleOf(id) })),
    activeTabId: () => currentId,
    selectTab(path: string): void {
      if (!tabs.has(path) || path === currentId) return;
      show(path);
      relayoutWindows();
    },
    closeTab(path: string): void {
      if (!tabs.has(path)) return;
      const next = tabs.close(path);
      if (next === undefined) pane.close();
      else if (path === currentId) show(next);
      relayoutWindows();
    },
  };

  const handOff = options.additions?.createHandOffMenu?.({
    getCurrentId: () => currentId,
    getContentText: () => markdownToPlainText(noteBeginning(surface.getMarkdown() ?? '')),
    getTitle: titleOf,
    closeHost: pane.close,
  });
  if (handOff) edit.before(handOff.button, handOff.popover);
  edit.hidden = getOrvane() === null;
  attachMediaDropZone(root, { isOpen: () => isOpen, surface });
  if (onRenameNote) {
    makeTitleRenamable({
      el: title,
      getId: () => currentId,
      getName: () => editableName(currentId ?? '', nodeById.get(currentId ?? '')?.title),
      rename: onRenameNote,
      onUnchanged: surface.focus,
    });
  }
  edit.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    surface.toggleMode();
  });
  modal.addEventListener('click', (event) => event.stopPropagation());
  document.addEventListener('keydown', onKey);
  eventBus.on('note:title-changed', ({ id }) => {
    if (id === currentId) showTitle();
    if (tabs.has(id)) relayoutWindows();
  });
  return pane;

  function appear(): void {
    if (isOpen) return;
    root.dataset.wmSnap ??= 'right';
    isOpen = true;
    root.classList.add('on');
  }

  function disappear(): void {
    surface.setMode('read'); // writes what was typed
    isOpen = false;
    root.classList.remove('on', 'np-editing');
    currentId = null;
    relayoutWindows();
    options.onAfterClose?.();
  }

  function show(path: string, heading?: string): void {
    surface.setMode('read'); // writes what was typed
    currentId = path;
    showTitle();
    void surface.load(path).then(() => {
      if (path === currentId) surface.showHeading(heading);
    });
  }

  function showTitle(): void {
    if (currentId !== null && !title.classList.contains('zr-title-editing')) {
      title.textContent = titleOf(currentId);
    }
  }

  function titleOf(path: string): string {
    return nodeById.get(path)?.title || basenameTitle(path);
  }

  function showMode(mode: SurfaceMode): void {
    const isEditing = mode === 'edit';
    root.classList.toggle('np-editing', isEditing);
    edit.innerHTML = iconHtml(isEditing ? 'eye' : 'edit');
    const key = isEditing ? 'notePane.read' : 'notePane.edit';
    for (const attribute of ['title', 'aria-label']) {
      edit.setAttribute(attribute, translate(key));
      edit.setAttribute(`data-i18n-${attribute}`, key);
    }
  }

  function onKey(event: KeyboardEvent): void {
    if (!isOpen || event.defaultPrevented || event.isComposing || !isTopWindow(root)) return;
    const key = readerKeyOf(event);
    if (key !== 'escape' && key !== 'toggle-edit' && key !== 'find') return;
    event.preventDefault();
    if (key === 'toggle-edit') surface.toggleMode();
    else if (key === 'find') surface.find();
    else if (surface.getMode() === 'edit') surface.setMode('read');
    else (options.onEscClose ?? pane.close)();
  }
}
