// The assistant in this window: its chat, its research, what it may do, and the command bar.

import { formatShortcut, KIVO_SHORTCUT_SPEC } from '#base/common/shortcuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { setCommandBar, setKivoChatPanel } from '#base/page/handles.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { createIntents } from './callbacks.ts';
import { applyCapture, createChatHooks, retrySource, type WebResearch } from './chat.ts';
import * as make from './factories.ts';
import { bindSynthesisKeys } from './keys.ts';
import type { Opener } from './open.ts';
import { bindGhostPointer } from './pointer.ts';
import type { ShellPorts } from './ports.ts';
import { atomizeResearch } from './research.ts';
import type { Shell } from './shell.ts';
import { createSynthesisButton } from './synthesis-button.ts';

export function buildAssistant(shell: Shell, opener: Opener, ports: ShellPorts): void {
  const { input } = shell;
  const { data, nodeById, state } = input;
  const titleOf = (id: string) => nodeById.get(id)?.title || id;

  shell.artifacts = make.createArtifactDeps();
  const chatHooks = createChatHooks(shell, opener);
  shell.chatHooks = chatHooks;
  shell.chat = make.mountKivoChatPanel(make.createChatController(chatHooks));
  setKivoChatPanel(shell.chat);
  panelManager.register({ ...shell.chat, id: 'kivo-chat', open: () => opener.chat(null) });
  make.createKivoOrb({
    toggle: opener.toggleChatDock,
    watch: () => shell.chat.el,
    shortcut: formatShortcut(KIVO_SHORTCUT_SPEC),
  });
  make.startMcpBroker({
    tools: make.createChatTools(chatHooks),
    webAllowed: chatHooks.webAllowed,
    applyCapture,
  });
  make.bindCommandBarKeys({
    toggle: opener.toggleChatDock,
    open: () => opener.chat(null, undefined, { mode: 'dock', resume: true }),
    openLegacy: () => opener.chat(null),
  });

  shell.synthesis = make.createSynthesisPanel();
  const synthesisButton = createSynthesisButton(shell);
  shell.ingest = make.setupIngest({
    data,
    nodeById,
    _folderTree: shell.folderTree,
    _vaultHub: shell.hub,
    openNoteInReader: opener.note,
    seedTreeFromDisk: shell.seedTreeFromDisk,
  });
  shell.crawler = make.mountCrawlerPanel({
    atomize: (research: WebResearch) => atomizeResearch(shell, research),
    openFolder(path: string): void {
      shell.folderTree.open();
      shell.folderTree.focusFolder(path);
    },
    host: () => shell.chat.el?.querySelector('.kchat-body') ?? null,
    revealHost(): void {
      if (!shell.chat.isOpen()) opener.chat(null);
    },
    retrySource: (research: WebResearch, source: { url: string }) =>
      retrySource(shell, research, source),
    director: make.mountCrawlerRobot,
  });
  panelManager.register({ ...shell.crawler, id: 'crawler' });
  eventBus.on('crawler:event', make.createCrawlerAutoOpen(shell.crawler).observe);
  bindSynthesisKeys(shell, synthesisButton);
  bindGhostPointer(input, shell.overlays);

  make.installActionDispatcher({
    ports,
    formats: {
      'note-path'(value: unknown): string | null {
        const path = make.safeNotePath(value);
        return path === null || make.isNonSourcePath(path) ? null : path;
      },
    },
    journal: make.createShadowRiskLogger(),
  });
  shell.commandBar = make.createCommandBar({
    classifyIntent: make.classifyCommandIntent,
    getContext: () =>
      make.readUiContext({ getSelectedNodeId: () => state.selectedId, getNoteTitle: titleOf }),
    onIntent: createIntents(shell, opener),
    sources: [
      make.contextProvider({
        openNoteInReader: opener.note,
        regenerateMoc: ports.regenerateMoc,
        showFlashcards: ports.showFlashcards,
        canReview: () => !make.isStandIn(shell.flashcards),
        getNodeTitle: titleOf,
      }),
      make.actionsCommandProvider(ports),
      make.layersProvider({ ...shell.overlays, showUniverse: () => shell.modes.setMode('map') }),
      make.indexCategoriesProvider({
        nodes: data.nodes,
        openNote: opener.note,
        isStarterNote: make.isStarterOrTemplatePath,
      }),
      make.firmwareProvider({ onActivate: shell.promptModal.openFirmware }),
      make.partnerCommandProvider({ onActivate: shell.promptModal.openPartner }),
      make.decisionAidProvider({ onActivate: shell.promptModal.openDecisionAid }),
      make.decideExportProvider(),
      make.ingestSourcesProvider({
        onActivate: ({ target }: { target?: string }) =>
          target === 'link'
            ? shell.ingest._pdfIngest.openLink()
            : shell.ingest._pdfIngest.openText(),
      }),
    ],
  });
  setCommandBar(shell.commandBar);
}
