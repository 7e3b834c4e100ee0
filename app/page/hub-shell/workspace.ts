// What is done with notes: reviews, library, filters, the year in review, and the day's objectives.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { flashcardCallbacks } from './callbacks.ts';
import { initTryskVisibility } from './core-object.ts';
import * as make from './factories.ts';
import { publish } from './globals.ts';
import { followObjectives } from './objectives.ts';
import { countDueReviews, type Opener } from './open.ts';
import { readSafe, type ShellPorts } from './ports.ts';
import type { Shell } from './shell.ts';
import { followNavigation, refreshSessionPill } from './sync.ts';

export function buildWorkspace(shell: Shell, opener: Opener, ports: ShellPorts): void {
  const { input } = shell;
  const { data, meshes, nodeById, state, selectNode } = input;

  shell.flashcards = make.createFlashcardsReviewer(flashcardCallbacks(shell, opener));
  shell.library = make.createLibraryService({
    openNoteInReader: opener.note,
    openKivoChat: (sourceContext: unknown) => opener.chat(null, undefined, { sourceContext }),
    flashcardsReviewer: shell.flashcards,
    autoAtomizeDeps: shell.ingest._autoAtomizeDeps,
  });
  shell.filterRail = make.createFilterRail({
    meshes,
    edgeGroup: input.edgeGroup,
    labelMap: input.labelMap,
    nodes: data.nodes,
    clusters: input.clusters,
    recentMtimes: async (since: number) =>
      (await getOrvane()
        ?.vault?.recentMtimes?.(since, 10_000)
        .catch(() => null)) ?? null,
  });
  document
    .getElementById('tb-filter-toggle')
    ?.addEventListener('click', () => shell.filterRail.toggle());
  shell.newNotes = make.createNewNoteToasts({
    meshes,
    initialPaths: meshes.keys(),
    resolveTitle: (path: string) => nodeById.get(path)?.title,
  });
  shell.review = make.createReviewModal();
  shell.wrapped = make.createWrappedFeature({
    meshes,
    labelMap: input.labelMap,
    data,
    clearSelection: input.clearSelection,
    setCameraLock: input.setCameraLock,
    getIsInteractionLocked: input.getIsInteractionLocked,
    sceneSys: input.sceneSys,
    modeSwitcher: shell.modes,
  }).wrappedPanel;
  initTryskVisibility(input);
  make.mountKivoPanel({
    scene: input.scene,
    nodeById,
    meshes,
    state,
    adjacency: input.adjacency,
    selectNode,
    pageCreation: shell.artifacts.page,
    codeCreation: shell.artifacts.code,
  });

  shell.sessionPill = make.createSessionPill({
    getSRDueCount: () => countDueReviews(shell),
    getStreak: () => shell.streak.get().current,
    getStreakBest: () => shell.streak.get().longest,
    startSRReview: () => opener.flashcards(),
    openInboxTriage: ports.showInboxTriage,
    openVaultFile: (path: string) =>
      getOrvane()
        ?.shell?.openFile?.(path)
        .catch((error) => console.error('[session-pill] openFile:', error)),
    openDashboard: ports.showDashboard,
    getDailyObjectives: () => shell.daily.dailyObj.peek()?.objectives ?? null,
  });
  shell.gallery = make.createFolderGallery({
    listNotes: (path: string) => getOrvane()?.vault?.listNotes?.(path),
    readSafe,
    openNote: opener.note,
    focusTree: shell.folderTree.focusFolder,
  });
  panelManager.register(shell.gallery);
  followNavigation(shell);
  refreshSessionPill(shell);
  shell.quickActions = make.createQuickActions({ state, actions: ports });
  publish({
    __orvane_pulse: shell.newNotes,
    __orvane_sessionPill: shell.sessionPill,
    __orvane_quickActions: shell.quickActions,
    __orvane_dailyObj: shell.daily.dailyObj,
  });
  followObjectives(shell);
}
