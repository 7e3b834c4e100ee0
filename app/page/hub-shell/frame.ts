// The frame of the window: the tree and its neighbours, the modes, the ways back and forward, and
// what meets a user first.

import {
  getFirmwarePanel,
  getPromptModal,
  setPartnerPin,
  setPromptModal,
} from '#base/page/handles.ts';
import { translate } from '#base/page/i18n.ts';
import { createToastStack } from '#base/ui/toasts.ts';
import type { OnboardingHandoff } from '#contract/channels/universe.ts';
import { installLlmRetryToasts } from '#features/models/page/retry-toasts.ts';
import { createModeSwitcher } from '../mode-switcher.ts';
import { installNavigationHistory } from '../nav-history.ts';
import { createShortcutsOverlay } from '../shortcuts-overlay.ts';
import { createNodeActions } from './callbacks.ts';
import * as make from './factories.ts';
import { createNotesFocus } from './focus-notes.ts';
import { publish } from './globals.ts';
import { bindHubKeys, bindViewKeys } from './keys.ts';
import type { Opener } from './open.ts';
import { readSafe } from './ports.ts';
import type { Shell } from './shell.ts';
import {
  announceNews,
  finishSetup,
  followMode,
  startDemoUniverse,
  whenHubReady,
} from './startup.ts';

export function buildFrame(shell: Shell, opener: Opener): void {
  const { input } = shell;
  const { data, nodeById, meshes, state, selectNode } = input;
  const titleOf = (id: string) => nodeById.get(id)?.title || id;

  shell.promptModal = make.createPromptModal();
  if (!make.isStandIn(shell.promptModal)) setPromptModal(shell.promptModal);
  shell.firmwarePanel = make.initFirmwarePanel({
    _promptModal: shell.promptModal,
    getKivoChat: () => shell.chat,
    getSettings: () => shell.settings,
  })._firmwarePanel;
  shell.shortcutsOverlay = createShortcutsOverlay();
  shell.toasts = createToastStack();
  installLlmRetryToasts();
  shell.partnerPin = make.createPartnerPinBadge();
  setPartnerPin(shell.partnerPin);
  shell.partnerPicker = make.createPartnerPicker({
    pinPartner: shell.partnerPin.setPinned,
    resolveTitle: titleOf,
    readNote: readSafe,
    openReader: opener.note,
  });

  const notesFocus = createNotesFocus(input);
  publish({ __orvaneClearFolderFocus: notesFocus.keep });
  const registry = make.createPanelRegistry({
    data,
    nodeById,
    clearFolderFocusTimer: notesFocus.keep,
    openNoteInReader: opener.note,
    openNoteInSidePane: opener.noteBeside,
    openAssetPreview: opener.preview,
    focusNotesInGraph: notesFocus.show,
    openWriteHistory: make.openWriteHistory,
    createVaultSwitcher: make.createVaultSwitcher,
    setup: {
      createSetupCard: make.createSetupCard,
      setupStepDetectors: make.setupStepDetectors,
      isSetupRelevantPath: make.isSetupRelevantPath,
      pickDocuments: make.pickDocumentsForIngest,
      openDailyResurface: () => shell.daily.dailyResurface.show(),
    },
    holdForRelocate: (path, kind) => shell.split.holdForRelocate(path, kind),
  });
  shell.folderTree = registry._folderTree;
  shell.vaultSwitcher = registry._vaultSwitcher;
  shell.seedTreeFromDisk = registry.seedTreeFromDisk;
  shell.learnNotes = registry.learnNotes;
  shell.colorGroups = make.createColorGroupsPanel({
    notes: data.nodes,
    onFocusGraph: (paths: readonly string[]) =>
      notesFocus.show(paths, translate('graph.focus.group')),
  });
  bindViewKeys(shell);

  shell.history = installNavigationHistory({
    noteExists: (id) => nodeById.has(id),
    openNote: opener.note,
  });
  shell.modes = createModeSwitcher();
  followMode(shell);

  shell.tour = make.createGuidedTour();
  shell.setup = make.createSetupWizard({
    onComplete: (_result: unknown, profile?: OnboardingHandoff) => finishSetup(shell, profile),
  });
  whenHubReady(() => {}); // from now on it is known whether the hub was ever seen
  shell.changelogPopup = make.createChangelogPopup({
    onAcknowledge: () => shell.changelogBadge.markRead(),
  });
  shell.changelogBadge = make.createChangelogBadge({
    onOpen(): void {
      const latest = make.latestChangelogEntry();
      if (latest) shell.changelogPopup.open([latest]);
    },
  });
  announceNews(shell);

  shell.nodeMenu = make.createNodeContextMenu({
    resolveTitle: titleOf,
    onAction: createNodeActions(shell, opener),
    unavailable: [
      ...make.UNAVAILABLE_NODE_ACTIONS,
      ...(getPromptModal() ? [] : ['apply-partner']),
      ...(getFirmwarePanel() ? [] : ['apply-firmware']),
    ],
  });
  shell.daily = make.initDailyResurface({
    selectNode,
    meshes,
    state,
    openNoteInReader: opener.note,
    getFlashcardsReviewer: () => shell.flashcards,
    getTensionsPanel: () => shell.tensions.tensionsPanel,
    getVaultLinkerPanel: () => ({
      open: (scope: { onlyPaths: readonly string[]; scopeLabel: string }) =>
        opener.review({ filter: 'lier', ...scope }),
      close: () => shell.review.close(),
      isOpen: () => shell.review.isOpen(),
    }),
  });
  void startDemoUniverse({
    state,
    openRitual: () => whenHubReady(() => shell.daily.dailyResurface.show()),
  });
  shell.tensions = make.createTensionViews({
    selectNode,
    meshes,
    openNoteInReader: opener.note,
    createNoteAndEdit: opener.newNote,
    openPairSideBySide: opener.pair,
  });
  shell.overlays = input._vaultOverlays ?? make.createVaultOverlays();
  shell.overlays.onCreateGhost = (concept) => void opener.newNote({ title: concept });
  bindHubKeys(shell);
}
