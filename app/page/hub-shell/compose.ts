// Puts the main window together around the universe: one feature after the other, each with the few
// things that it needs of the others. What is called later may come later; the compiler tells when
// something is used before it is there. A feature that cannot be built stops the start, which then
// says so.

import { translate } from '#base/page/i18n.ts';
import { tellPage } from '#base/page/page-events.ts';
import { createToastStack } from '#base/ui/toasts.ts';
import { createAssistant } from '#features/assistant/page/assistant.ts';
import { createChatTools } from '#features/assistant/page/controller/chat-tools.ts';
import { createChatController } from '#features/assistant/page/controller/controller.ts';
import { mountKivoPanel } from '#features/assistant/page/graph/panel.ts';
import { createArtifactDeps } from '#features/assistant/page/studio/artifact-deps.ts';
import { createStudio } from '#features/assistant/page/studio/studio.ts';
import { isBuiltTool } from '#features/assistant/page/tools/executor.ts';
import { sourceNotePath } from '#features/assistant/page/tools/note-paths.ts';
import { storedNotePath } from '#features/assistant/page/tools/stored-path.ts';
import { createClients } from '#features/clients/page/clients.ts';
import { installActionDispatcher } from '#features/commands/page/actions/offered.ts';
import { NOTE_PATH } from '#features/commands/page/actions/params.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import { createCommandBar } from '#features/commands/page/bar.ts';
import { classifyCommandIntent } from '#features/commands/page/classify-intent.ts';
import { contextProvider } from '#features/commands/page/context-provider.ts';
import { decideExportProvider } from '#features/commands/page/decide-export.ts';
import { everydayProvider, newNoteItem } from '#features/commands/page/everyday.ts';
import { createNoteSearch } from '#features/commands/page/note-search.ts';
import {
  actionsCommandProvider,
  filesProvider,
  indexCategoriesProvider,
  layersProvider,
} from '#features/commands/page/providers.ts';
import { settingsProvider } from '#features/commands/page/settings-provider.ts';
import { readUiContext } from '#features/commands/page/ui-context.ts';
import { createFeedbackModal } from '#features/desktop/page/feedback-form.ts';
import { createNewNoteToasts } from '#features/desktop/page/notices/new-notes.ts';
import { createRegistryBlockedBanner } from '#features/desktop/page/notices/registry-banner.ts';
import { installUpdateToasts } from '#features/desktop/page/notices/updates.ts';
import { releasesIn } from '#features/desktop/page/whats-new/release-notes.ts';
import { installWhatsNew } from '#features/desktop/page/whats-new/whats-new.ts';
import { installSetup } from '#features/first-run/page/setup.ts';
import type { TourVariant } from '#features/first-run/page/tables.ts';
import { createGuidedTour } from '#features/first-run/page/tour.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { initTryskVisibility } from '#features/graph/page/core-visibility.ts';
import { bindUniverseKeys } from '#features/graph/page/keys.ts';
import { createNotesFocus } from '#features/graph/page/notes-focus.ts';
import { createNodeInfoPanel } from '#features/graph/page/panels/info-panel.ts';
import { createNodeContextMenu } from '#features/graph/page/panels/node-menu.ts';
import { createStructureSuggestions } from '#features/graph/page/panels/suggestions.ts';
import { bindGhostPointer } from '#features/graph/page/pointing/ghost-pointer.ts';
import {
  applyDefaultLayout,
  applyVisualSettings,
  followSceneSettings,
} from '#features/graph/page/scene-settings.ts';
import { createVaultHub } from '#features/hub/page/hub.ts';
import { createMocWriter } from '#features/ingest/page/moc-writer.ts';
import { installLlmRetryToasts } from '#features/models/page/retry-toasts.ts';
import { followTokenLimit } from '#features/models/page/token-budget.ts';
import { createNotes } from '#features/notes/page/notes.ts';
import { openWriteHistory } from '#features/notes/page/write-history.ts';
import { openFilePreview } from '#features/preview/page/window.ts';
import {
  type AskText,
  isPublishAction,
  publishStatusOf,
  runPublishAction,
} from '#features/publishing/page/actions.ts';
import { buildTreePublishLabels } from '#features/publishing/page/labels.ts';
import { buildPublishMenuItems } from '#features/publishing/page/menu.ts';
import { startFiches } from '#features/search/page/fiches/start.ts';
import { createSettingsPanel } from '#features/settings/page/panel.ts';
import { SETTINGS_TABS } from '#features/settings/page/registry.ts';
import { createFolderGallery } from '#features/tree/page/folder-gallery.ts';
import { createColorGroupsPanel } from '#features/tree/page/groups/panel.ts';
import type { TreePublishing } from '#features/tree/page/options.ts';
import { createPanelRegistry } from '#features/tree/page/tree-host.ts';
import { startDemoUniverse } from '#features/universes/page/demo-seed.ts';
import { isUniverseNew } from '#features/universes/page/switch.ts';
import { createVaultSwitcher } from '#features/universes/page/switcher.ts';
import { wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import { isStarterOrTemplatePath, isWelcomeNotePath } from '#vault/common/young-vault.ts';
import { findDemoGuide } from '#vault/page/demo-status.ts';
import { bootNoteIndex } from '#vault/page/note-index/boot.ts';
import { detectOrganizationSystem } from '#vault/page/profile.ts';
import { bindEscape } from '../mode-keys.ts';
import { createModeSwitcher } from '../mode-switcher.ts';
import { followMode } from '../mode-views.ts';
import { installNavigationHistory } from '../nav-history.ts';
import { createShortcutsOverlay } from '../shortcuts-overlay.ts';
import { followMorningDigest } from './morning-digest.ts';
import { notePorts } from './note-ports.ts';
import { publishPageHandle } from './page-handle.ts';
import { followTitles, nameWindow } from './titles.ts';

export type HubShell = ReturnType<typeof composeHubShell>;

/** Once for each page, and for as long as it lives. */
export function composeHubShell(universe: PanelHandles) {
  const { data, nodeById, meshes, clusters, state, selectNode, clearSelection } = universe;
  const titleOf = (path: string) => nodeById.get(path)?.title || path;

  followTitles(universe, () => folderTree.refresh());
  nameWindow(titleOf);
  const shortcutsOverlay = createShortcutsOverlay();
  const toasts = createToastStack();
  installLlmRetryToasts();
  installUpdateToasts(toasts);

  const askText: AskText = (question) => notes.inlinePrompt.ask(question);
  const publishing: TreePublishing = {
    statusOf: publishStatusOf,
    isAction: isPublishAction,
    labelsOf: buildTreePublishLabels,
    run: (action, target, status) => runPublishAction(action, target, status, askText),
  };

  // The vault: its tree, its colours and its folders lit in the universe.
  const notesFocus = createNotesFocus(universe);
  const vaultSwitcher = createVaultSwitcher();
  const { folderTree, seedTreeFromDisk, learnNotes } = createPanelRegistry({
    data,
    nodeById,
    clearFolderFocusTimer: notesFocus.keep,
    focusNotesInGraph: notesFocus.show,
    openNoteInReader: (path, options) => notes.open(path, options),
    openNoteInSidePane: (path) => notes.openBeside(path),
    openAssetPreview: (path) => filePreview.open(path),
    holdForRelocate: (path, kind) => notes.holdForRelocate(path, kind),
    openWriteHistory,
    openVaultSwitcher: vaultSwitcher.open,
    publishing,
  });
  createColorGroupsPanel({
    notes: () => [...nodeById.values()],
    onFocusGraph: (paths) => notesFocus.show(paths, translate('graph.focus.group')),
  });

  // Where one is, and what can be done there.
  const history = installNavigationHistory({
    noteExists: (path) => nodeById.has(path),
    openNote: (path) => notes.open(path),
  });
  const modes = createModeSwitcher();
  followMode(modes, {
    showHub: () => hub.show(),
    hideHub() {
      hub.hide();
      studio.close();
    },
    onFirstScene: () => void applyDefaultLayout(universe),
  });
  const nodeMenu = createNodeContextMenu({
    resolveTitle: titleOf,
    actions: {
      open: (path) => notes.reader.open(path),
      'open-window': (path) => notes.openBeside(path),
      rename: (path) => notes.askNewName(path),
      delete: (path) => notes.operations.deleteNote(path),
    },
    publishing,
  });
  void startDemoUniverse();
  universe._vaultOverlays.onCreateGhost = (title) => void notes.create({ title });
  bindEscape(modes, () => {
    if (state.heatmapMode && state.selectedId === null) universe.toggleLayout();
    else if (state.synthSelected.size === 0) clearSelection();
  });

  // Home, and the settings.
  const hub = createVaultHub({
    nodes: data.nodes,
    open3D: () => modes.setMode('explore'),
    enterHubMode: () => modes.setMode('hub'),
    openNewNote: () => void notes.create(),
    openNote: (path) => tellPage('orvane:note-open', { path }),
    toggleFolderTree: folderTree.toggle,
    openSettings: () => settings.open(),
  });
  const tour = createGuidedTour();
  const showTour = (variant: TourVariant) => () => {
    modes.setMode('hub'); // where its steps point
    tour.replay(variant);
  };
  const settings = createSettingsPanel({
    onVisualsChange: (visuals) => applyVisualSettings(universe, visuals),
    onReplayOnboarding: installSetup(),
    onReplayStartGuide: showTour('first-steps'),
    askText,
  });
  followSceneSettings(universe);
  bindUniverseKeys(universe);
  bindGhostPointer(universe);

  const feedback = createFeedbackModal();
  const whatsNew = installWhatsNew();

  // Everything at a word.
  const regenerateMoc = createMocWriter({
    selectedNote: () => state.selectedId,
    openNote: (path) => notes.open(path),
    onWritten: () => void seedTreeFromDisk(),
  });
  /** In a hub the universe would change unseen. */
  const inUniverse = (change: () => void) => () => {
    if (document.body.classList.contains('tx-view-hub')) modes.setMode('explore');
    change();
  };
  const openNote = (path: string) => notes.open(path);
  const ports: ActionPorts = {
    ...notePorts({ nodeById, notes: () => notes, folderTree, regenerateMoc }),
    openSettings: settings.open,
    showDashboard: hub.goHome,
    openMap: () => modes.setMode('explore'),
    openModeSwitcher: modes.open,
    toggleFolderTree: folderTree.toggle,
    toggleLayout: inUniverse(universe.toggleLayout),
    toggleMapFocus: inUniverse(universe.toggleFocus),
    resetView: inUniverse(universe.resetView),
    showShortcuts: shortcutsOverlay.open,
    navBack: history.back,
    navForward: history.forward,
    showVaultSwitcher: vaultSwitcher.open,
    hasSelection: () => state.selectedId !== null,
    clearSelection,
    regenerateMoc,
    replayOnboarding: showTour('first-steps'),
    replayFullTour: showTour('full'),
    showFeedback: feedback.open,
    showChangelog: whatsNew.show,
    showWriteHistory: openWriteHistory,
    showAssistants: () => clients.open(),
    showAskKivo: () => assistant.chat.open(null, null, { mode: 'dock', resume: true }),
  };
  installActionDispatcher({
    ports,
    formats: {
      [NOTE_PATH](text) {
        const path = sourceNotePath(text);
        return path && storedNotePath(path);
      },
    },
    servesTool: isBuiltTool,
  });
  const commandBar = createCommandBar({
    getContext: () =>
      readUiContext({ getSelectedNodeId: () => state.selectedId, getNoteTitle: titleOf }),
    sources: [
      contextProvider(
        {
          open: openNote,
          regenerateMoc: () => regenerateMoc(),
          rename: (path) => notes.askNewName(path),
          delete: (path) => notes.operations.deleteNote(path),
          move: folderTree.moveNote,
          duplicate: folderTree.duplicateNote,
          openBeside: (path) => notes.openBeside(path),
          publish: (path) =>
            publishing.run('publish', { kind: 'note', path }, { kind: 'unpublished' }),
        },
        titleOf,
      ),
      everydayProvider({
        newNote: () => notes.create(),
        newFolder: folderTree.createFolder,
        showWriteHistory: openWriteHistory,
        chooseNoteToRename: folderTree.open,
        chooseNoteToMove: folderTree.open,
        chooseNoteToDuplicate: folderTree.open,
        chooseNoteToDelete: folderTree.open,
      }),
      actionsCommandProvider(ports),
      everydayProvider({
        showColorGroups: () => tellPage('orvane:color-groups-open'),
        showLooseNotes: inUniverse(() => suggestions.showLooseNotes()),
        toggleMapFocus: inUniverse(universe.toggleFocus),
        toggleForce: inUniverse(universe.toggleForce),
        toggleHeatmap: inUniverse(universe.toggleHeatmap),
        showBackgrounds: () => assistant.openBackgrounds(),
      }),
      layersProvider({ ...universe._vaultOverlays, showUniverse: () => modes.setMode('map') }),
      settingsProvider({
        tabs: SETTINGS_TABS,
        list: settings.listSettings,
        open: settings.open,
      }),
      indexCategoriesProvider({
        notes: nodeById,
        openNote,
        recentNotes: () => notes.operations.getRecents(),
        isStarterNote: isStarterOrTemplatePath,
      }),
      filesProvider({
        list: folderTree.assets,
        open(path) {
          filePreview.open(path);
          filePreview.focus();
        },
      }),
      decideExportProvider(),
    ],
    classifyIntent: (text) => classifyCommandIntent(text, ['search', 'capture']),
    onIntent({ intent, payload }) {
      if (intent === 'capture') void notes.create({ body: payload });
      else assistant.chat.open(null, payload, { mode: 'dock' });
    },
    findMore: createNoteSearch({ titleOf: (path) => nodeById.get(path)?.title, openNote }),
    offerNew: (title) => newNoteItem(title, () => notes.create({ title })),
  });
  void settings.rehearsed.then(commandBar.refresh); // it may have been asked for one of them

  // Notes, beside the universe.
  const suggestions = createStructureSuggestions({
    nodes: data.nodes,
    clusters,
    onSelect: selectNode,
  });
  const notes = createNotes({
    ...{ nodeById, meshes, selectNode, learnNotes },
    openFile: (path) => filePreview.open(path),
    additions: {
      async publishEntries(path) {
        const target = { kind: 'note', path } as const;
        return buildPublishMenuItems(await publishStatusOf(target), target, askText);
      },
    },
  });
  const { reader } = notes;
  const shownByTools = {
    openNote,
    openGraph: () => modes.setMode('explore'),
    openSettings: (tab?: string) => settings.open(tab),
  };
  const assistant = createAssistant({
    controller: createChatController({
      ...shownByTools,
      resolveLink: (target) => wikilinkIndexFor(nodeById).resolve(target),
      releases: releasesIn,
      currentNote() {
        const path = reader.getCurrentId();
        return path === null ? null : { path, title: titleOf(path) };
      },
      noteDraft: reader.getDraft,
      applyNoteEdit: reader.applyExternalEdit,
      flushNote: reader.flushIfShown,
      refreshNote: reader.refreshIfShown,
      openStudio: () => studio.open(),
      showPage: (html, slug) => studio.show(html, slug),
      showCode: (code) => studio.showCode(code),
      reopenArtifact: (_kind, artifact) => void studio.reopen(artifact),
    }),
    closeCommandBar: commandBar.close,
  });
  const studio = createStudio({ chat: assistant.chat, askText });
  const clients = createClients(createChatTools(shownByTools));
  followMorningDigest(studio.show);
  const infoPanel = createNodeInfoPanel({
    nodeById,
    onSelectLink: selectNode,
    onPrimaryAction: (_kind, path) => notes.open(path),
  });
  publishPageHandle(universe, () => settings.open());
  const newNotePulse = createNewNoteToasts({
    meshes,
    initialPaths: nodeById.keys(),
    resolveTitle: (path) => nodeById.get(path)?.title,
  });
  initTryskVisibility(universe);
  mountKivoPanel({
    universe,
    makersFor: (signal) =>
      createArtifactDeps({ showPage: studio.show, showCode: studio.showCode }, signal),
    showUniverse: inUniverse(() => {}),
    openSettings: () => settings.open('keys'),
  });
  createFolderGallery({ openNote: notes.open, focusTree: folderTree.focusFolder });

  // What goes on in the background.
  void followTokenLimit()
    .then((budgetOk) => bootNoteIndex({ budgetOk, startFiches }))
    .catch((error) => console.error('[vault-index]', error));
  void detectOrganizationSystem().catch((error) => console.warn('[organisation]', error));
  createRegistryBlockedBanner();
  const filePreview = openFilePreview({
    onShown: folderTree.setOpenFile,
    async keepNote(note) {
      const path = await notes.operations.createNote(note);
      if (path) notes.open(path);
    },
  });

  // A universe made a moment ago begins with itself, and its word of welcome.
  const beginWith = (note: string) => {
    modes.setMode('explore', false);
    reader.open(note);
  };
  const welcome = isUniverseNew() && [...nodeById.keys()].find(isWelcomeNotePath);
  if (welcome) queueMicrotask(() => beginWith(welcome));
  else void findDemoGuide(nodeById.keys()).then((guide) => guide && beginWith(guide));

  // What the start of the page and its probes work with.
  return {
    shortcutsOverlay,
    toasts,
    commandBar,
    folderTree,
    vaultSwitcher,
    modeSwitcher: modes,
    nodeContextMenu: nodeMenu,
    vaultOverlays: universe._vaultOverlays,
    vaultHub: hub,
    settingsPanel: settings,
    suggestions,
    noteReader: notes.reader,
    inlinePrompt: notes.inlinePrompt,
    vaultOps: notes.operations,
    infoPanel,
    filePreview,
    newNotePulse,
    renderInfoPanel: infoPanel.render,
    openNoteInReader: notes.open,
  };
}
