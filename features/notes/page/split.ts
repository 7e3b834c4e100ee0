// Two notes side by side: the reader and the second pane share the window, and follow what becomes
// of their notes.

import { setPaneIdGetter } from '#base/page/handles.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { watchTyping } from '#base/page/typing.ts';
import {
  arrangeWindows,
  focusManagedWindow,
  openWindowZone,
  setStackSnap,
  setWindowSnap,
} from '#base/ui/windows/manager.ts';
import { splitCloseLayout, splitPaneZones } from '#base/ui/windows/rules.ts';
import { type EntryKind, isSameOrUnder, rebasePath } from '#vault/common/paths/entries.ts';
import { flushAllNoteSurfaces } from '#vault/page/open-notes/open-notes.ts';
import type { NoteAdditions } from './note/additions.ts';
import type { NoteNodes } from './note/note-lists.ts';
import { createSecondNotePane } from './second-pane.ts';

export interface SplitNotesOptions {
  _noteReader: {
    close(): void;
    isOpen(): boolean;
    getCurrentId(): string | null;
    isEditing(): boolean;
    getTabs(): readonly { id: string }[];
    closeTab(id: string): void;
    exitFullscreen(): void;
  };
  _vaultOps: {
    createNoteFromWikilink(target: string, from?: string): Promise<string | null>;
    renameNote(path: string, name: string): Promise<string | null>;
    pushRecent(path: string): void;
  };
  nodeById: NoteNodes;
  /** The notes that the graph shows. */
  meshes: { has(path: string): boolean };
  selectNode(path: string): void;
  openNoteInReader(path: string, options?: { edit?: boolean }): void;
  additions?: NoteAdditions | undefined;
}

export function createSplitNotes(options: SplitNotesOptions) {
  const { _noteReader: reader, _vaultOps: vaultOps, openNoteInReader } = options;
  const pane = createSecondNotePane({
    nodeById: options.nodeById,
    onSelectLink(path) {
      if (options.meshes.has(path)) options.selectNode(path);
    },
    async onCreateNote(target, from) {
      const path = await vaultOps.createNoteFromWikilink(target, from ?? undefined);
      if (path !== null) pane.open(path);
    },
    onRenameNote: vaultOps.renameNote,
    onEscClose: mergeBack,
    onAfterClose: giveRoomTo('note', reader.isOpen),
    additions: options.additions,
  });
  setPaneIdGetter(pane.getCurrentId);
  followReader();
  const typingRests = watchTyping();
  onPageEvent('orvane:note-deleted', ({ path, kind }) => void closeNotes(path, kind));
  // Whoever renames through `holdForRelocate` left nothing open here; a rename taken back did not.
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    // What is typed has its new place already; the panes follow when no letter can fall between.
    void typingRests().then(() => closeNotes(oldPath, 'folder')(newPath));
  });

  return {
    _notePane: pane,

    openNoteInSidePane: openBeside,

    /** Takes a tab out of the reader; its last one stays there too. */
    splitNoteToSecondPane(path: string, side: string): void {
      const leaves = reader.getTabs().length > 1;
      split(path, side);
      if (leaves) reader.closeTab(path);
      focusManagedWindow('note-2');
    },

    /**
     * For whoever moves or deletes a note or folder: all that was typed is written, and no pane can
     * save to the old path any more. The answer opens again what was shown.
     */
    async holdForRelocate(path: string, kind: EntryKind): Promise<(newPath: string) => void> {
      await flushAllNoteSurfaces();
      const reopen = closeNotes(path, kind);
      await flushAllNoteSurfaces(); // typed meanwhile
      return reopen;
    },
  };

  function openBeside(path: string): void {
    if (pane.isOpen()) pane.open(path);
    else if (reader.isOpen()) split(path, 'right');
    else {
      openNoteInReader(path);
      return;
    }
    vaultOps.pushRecent(path);
  }

  /** For notes that close only to come back: the answer puts both windows where they were. */
  function keepSplit(): () => void {
    if (!document.body.classList.contains('tx-split-notes')) return () => {};
    const zones = ['note', 'note-2'].map((id) => [id, openWindowZone(id) ?? 'full'] as const);
    return () => {
      if (!reader.isOpen() || !pane.isOpen()) return;
      reader.exitFullscreen();
      document.body.classList.add('tx-split-notes');
      arrangeWindows(zones);
    };
  }

  function split(path: string, side: string): void {
    reader.exitFullscreen();
    const { paneZone, readerZone } = splitPaneZones(side);
    setStackSnap('note', readerZone);
    setWindowSnap('note-2', paneZone);
    pane.open(path);
    document.body.classList.add('tx-split-notes');
    focusManagedWindow('note-2');
  }

  /** All notes go on in the reader. */
  function mergeBack(): void {
    for (const { id } of pane.getTabs()) openNoteInReader(id);
    pane.close();
    document.querySelector<HTMLElement>('#note-reader .zr-content')?.focus({ preventScroll: true });
  }

  /** The note, or all notes of the folder. The answer opens again what was in view, as it was. */
  function closeNotes(path: string, kind?: EntryKind): (newPath: string) => void {
    const isMeant = (id: string) => (kind === 'folder' ? isSameOrUnder(id, path) : id === path);
    const restoreSplit = keepSplit();
    const edit = reader.isEditing();
    const [inReader, beside] = [reader, pane].map((host) => {
      const shown = host.getCurrentId();
      for (const { id } of host.getTabs().filter(({ id }) => isMeant(id))) host.closeTab(id);
      return shown !== null && isMeant(shown) ? shown : undefined;
    });
    return (newPath) => {
      const moved = (id: string) => rebasePath(id, path, newPath) ?? id;
      if (inReader !== undefined) openNoteInReader(moved(inReader), { edit });
      if (beside !== undefined) openBeside(moved(beside));
      if (inReader !== undefined || beside !== undefined) restoreSplit();
    };
  }

  /** The reader may close while both share the window. */
  function followReader(): void {
    const root = document.getElementById('note-reader');
    if (!root) return;
    const alone = giveRoomTo('note-2', pane.isOpen);
    new MutationObserver(() => {
      const isSplit = document.body.classList.contains('tx-split-notes');
      if (isSplit && pane.isOpen() && !root.classList.contains('on')) alone();
    }).observe(root, { attributeFilter: ['class'] });
  }
}

const ROOTS = { note: '#note-reader', 'note-2': '#note-pane-2' };

/** What is left of a split takes the whole window, and the keyboard if nothing else has it. */
function giveRoomTo(id: keyof typeof ROOTS, isOpen: () => boolean): () => void {
  return () => {
    document.body.classList.remove('tx-split-notes');
    if (!isOpen()) return;
    setStackSnap(id, splitCloseLayout().survivorZone);
    focusManagedWindow(id);
    requestAnimationFrame(() => {
      const focused = document.activeElement;
      if (focused !== document.body && !focused?.closest('.wm-win:not(.on)')) return;
      const content = document.querySelector<HTMLElement>(`${ROOTS[id]} .zr-content`);
      content?.focus({ preventScroll: true });
    });
  };
}
