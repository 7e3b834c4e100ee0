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
  topWindowId,
} from '#base/ui/windows/manager.ts';
import { splitCloseLayout, splitPaneZones } from '#base/ui/windows/rules.ts';
import { type EntryKind, isSameOrUnder } from '#vault/common/paths/entries.ts';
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
    getCursor(): number | null;
    getTabs(): readonly { id: string }[];
    closeTab(id: string): void;
    stepAside(): () => void;
    letGo(): void;
    follow(from: string, to: string, cursor?: number | null): void;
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
  /** False when the link names no file. */
  openLinkedFile(target: string, from: string | null): Promise<boolean>;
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
      if (await options.openLinkedFile(target, from)) return;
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
  /** The second pane left the view, and comes back with the reader. */
  let restorePane: (() => void) | undefined;
  const typingRests = watchTyping();
  onPageEvent('orvane:note-deleted', ({ path, kind }) => closeNotes(path, kind));
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    // What is typed has its new place already; the panes follow when no letter can fall between.
    void typingRests().then(() => {
      for (const host of [reader, pane]) host.follow(oldPath, newPath);
    });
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
     * save to the old path any more. With the answer the panes go on at the new one.
     */
    async holdForRelocate(path: string, kind: EntryKind): Promise<(newPath: string) => void> {
      const meant = () => [reader, pane].filter((host) => isMeant(host.getCurrentId(), path, kind));
      if (meant().some((host) => host.isEditing())) await typingRests(); // no letter falls between
      await flushAllNoteSurfaces();
      const held = meant();
      const cursors = new Map(held.map((host) => [host, host.getCursor()]));
      for (const host of held) host.letGo();
      await flushAllNoteSurfaces(); // typed meanwhile
      return (newPath) => {
        for (const host of [reader, pane]) host.follow(path, newPath, cursors.get(host) ?? null);
      };
    },

    /** Both leave the view together. The answer shows them as they were. */
    stepAside(): () => void {
      if (!reader.isOpen() && !pane.isOpen()) return () => {}; // the other window took it along
      const front = topWindowId();
      const restoreSplit = keepSplit();
      const hadPane = pane.isOpen();
      const bringReader = reader.stepAside();
      const bringPane = pane.stepAside();
      const bringBeside = () => {
        if (restorePane === bringBeside) restorePane = undefined;
        bringPane(false);
        restoreSplit();
        // What opened last would get the keys.
        for (const id of ['note-2', 'note']) focusManagedWindow(id);
      };
      // Beside the map there is room for one.
      if (hadPane && document.body.classList.contains('tx-view-hub')) restorePane = bringBeside;
      return () => {
        bringReader();
        if (hadPane) bringBeside();
        if (front === 'note-2') focusNote(front);
      };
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

  /** The note, or all notes of the folder. */
  function closeNotes(path: string, kind?: EntryKind): void {
    for (const host of [reader, pane]) {
      const gone = host.getTabs().filter(({ id }) => isMeant(id, path, kind));
      for (const { id } of gone) host.closeTab(id);
    }
  }

  /** The reader may close while both share the window. */
  function followReader(): void {
    const root = document.getElementById('note-reader');
    if (!root) return;
    const alone = giveRoomTo('note-2', pane.isOpen);
    new MutationObserver(() => {
      const { classList } = document.body;
      if (root.classList.contains('on') && classList.contains('tx-view-hub')) restorePane?.();
      const isSplit = classList.contains('tx-split-notes');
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
      focusNote(id);
    });
  };
}

function focusNote(id: keyof typeof ROOTS): void {
  focusManagedWindow(id);
  const content = document.querySelector<HTMLElement>(`${ROOTS[id]} .zr-content`);
  content?.focus({ preventScroll: true });
}

function isMeant(id: string | null, path: string, kind?: EntryKind): boolean {
  return id !== null && (kind === 'folder' ? isSameOrUnder(id, path) : id === path);
}
