// What the command bar, the assistant and the application's actions can do in this window.

import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import {
  fireSrOpen,
  openDueReview,
  openSrReviewer,
  startQuizFromNote,
} from '#features/learning/page/reviews.ts';
import {
  firstQuizDeck,
  latestChangelogEntry,
  openNoteAndWait,
  openWriteHistory,
  pickDocumentsForIngest,
  syncQuizDeck,
} from './factories.ts';
import type { createMocWriter } from './moc.ts';
import type { Opener } from './open.ts';
import { noteTitle, type Shell } from './shell.ts';

export type ShellPorts = ReturnType<typeof createPorts>;

export function createPorts(shell: Shell, opener: Opener, moc: ReturnType<typeof createMocWriter>) {
  return mergePorts(viewPorts(shell, opener, moc), featurePorts(shell, opener, moc));
}

/** One object with the entries of both; the second wins a shared name. */
export function mergePorts<First extends object, Second extends object>(
  first: First,
  second: Second,
): Omit<First, keyof Second> & Second {
  return { ...first, ...second };
}

function viewPorts(shell: Shell, opener: Opener, moc: ReturnType<typeof createMocWriter>) {
  const { input } = shell;
  return {
    toggleHeatmap: input.toggleHeatmap,
    toggleLayout: input.toggleLayout,
    resetView: input.resetView,
    clearSelection: input.clearSelection,
    hasSelection: () => input.state.selectedId !== null,
    openSelectedInReader(): void {
      if (input.state.selectedId) opener.note(input.state.selectedId);
    },
    showResurface: () => shell.daily.dailyResurface.show(),
    showTensions: () => opener.tensions(),
    showDashboard: () => void shell.hub.show(),
    showSettings: () => shell.settings.open(),
    showAskKivo: () => opener.chat(null),
    showBibliotheque: opener.library,
    showReview: () => opener.review(),
    showAssistants: () => void panelManager.open('process'),
    showInboxTriage: () => opener.review({ filter: 'classer' }),
    showReorg: () => opener.review({ filter: 'ranger' }),
    showVaultLinker: () => opener.review({ filter: 'lier' }),
    showWrapped: () => shell.wrapped.open(),
    showFlashcards: (deckId?: string) => opener.flashcards(deckId),
    toggleFilterRail: () => shell.filterRail.toggle(),
    async regenerateDailyObjectives(): Promise<void> {
      if (await regenerateObjectives(shell)) shell.sessionPill.refresh();
    },
    regenerateMoc: moc.ofSelection,
    openModeSwitcher: () => shell.modes.open(),
    replayOnboarding: () => shell.tour.replay('first-steps'),
    replayFullTour: () => shell.tour.replay('full'),
    showShortcuts: () => shell.shortcutsOverlay.open(),
    navBack: () => void shell.history.back(),
    navForward: () => void shell.history.forward(),
    showChangelog(): void {
      shell.changelogBadge.markRead();
      const latest = latestChangelogEntry();
      if (latest) shell.changelogPopup.open([latest]);
    },
    toggleFolderTree: () => shell.folderTree.toggle(),
    showVaultSwitcher: () => shell.vaultSwitcher.open(),
  };
}

function featurePorts(shell: Shell, opener: Opener, moc: ReturnType<typeof createMocWriter>) {
  const { input } = shell;
  const noteExists = (path: string) => input.nodeById.has(path);
  return {
    noteExists,
    showFirmware: opener.firmware,
    showFeedback: () => eventBus.emit('feedback:open', {}),
    openRevision: () => fireSrOpen(),
    startRevision: () => openDueReview(),
    takeQuiz: (path: string) =>
      startQuizFromNote(path, {
        readNote: readSafe,
        noteTitle: (id) => noteTitle(shell, id),
        firstDeck: firstQuizDeck,
        syncDeck: syncQuizDeck,
        runQuiz: (deckId) => openSrReviewer(deckId, 'quiz'),
      }),
    openLibrary: opener.library,
    openMap: () => shell.modes.setMode('explore'),
    openNote: (path: string) => opener.note(path),
    visualize: (path: string, passage: string) =>
      openNoteAndWait(path, passage, {
        noteExists,
        openNote: opener.note,
        currentNote: () =>
          shell.reader.isOpen()
            ? { id: shell.reader.getCurrentId(), loaded: shell.reader.getMarkdown() !== null }
            : null,
        visualize: shell.reader.visualize,
      }),
    addDocument: () => void pickDocumentsForIngest(),
    openSettings: (anchor?: string) => shell.settings.open(anchor),
    openIngestLink: (url?: string) => shell.ingest._pdfIngest.openLink(url),
    trashNote: (path: string, options?: { tool?: string }) =>
      shell.vaultOps.deleteNote(path, options),
    showWriteHistory: () => openWriteHistory(),
    toggleMapFocus(): void {
      shell.modes.setMode('explore');
      input.toggleFocus();
    },
    regenerateMocInFolder: moc.ofFolder,
    renameNote: async (path: string, title: string) =>
      (await shell.vaultOps.renameNote(path, title, true)) ? 'ok' : 'unavailable',
    async moveNote(path: string, folder: string) {
      const list = getOrvane()?.vault?.listNotes;
      if (!list) return 'unavailable';
      const isThere = await list(folder).then(
        () => true,
        () => false,
      );
      if (!isThere) return 'not-found';
      await shell.folderTree.moveNotesTo([path], folder);
      return 'ok';
    },
  };
}

/** The day's objectives anew; false when the assistant could not make them. */
export async function regenerateObjectives({ daily }: Shell): Promise<boolean> {
  try {
    const record = await daily.dailyObj.regenerate();
    console.info(`[daily-objectives] regenerated ${record?.objectives.length ?? 0} objectifs`);
    return true;
  } catch (error) {
    console.error('[daily-objectives] regen:', error);
    return false;
  }
}

/** A note's text; null when it cannot be read. */
export async function readSafe(path: string): Promise<string | null> {
  const text = await getOrvane()
    ?.vault?.readSafe?.(path)
    .catch(() => null);
  return text ?? null;
}
