// Puts the main window together around the 3D scene: every panel, in an order on which later ones
// rely. A component that cannot be built stops the start, which then says so.

import { setWriteHistory } from '#base/page/handles.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import { buildApplication } from './application.ts';
import { buildAssistant } from './assistant.ts';
import { createPagesPort } from './chat.ts';
import * as make from './factories.ts';
import { buildFrame } from './frame.ts';
import { pageHandle, publish } from './globals.ts';
import type { HubShellInput } from './input.ts';
import { createMocWriter } from './moc.ts';
import { buildNotes } from './notes.ts';
import { createOpener, type Opener } from './open.ts';
import { createPorts } from './ports.ts';
import type { Shell } from './shell.ts';
import { maybeStartFirstStepsTour } from './startup.ts';
import { followTitles, showDigestWhenReady } from './sync.ts';
import { registerMainWindows, registerSideWindows } from './windows.ts';
import { buildWorkspace } from './workspace.ts';

export type HubShell = ReturnType<typeof composeHubShell>;

/** Once for each page. What it starts in the background ends later. */
export function composeHubShell(input: HubShellInput) {
  const shell = { input, webAllowed: false } as Shell;
  const opener = createOpener(shell);
  const ports = createPorts(shell, opener, createMocWriter(shell, opener));

  followTitles(shell);
  buildFrame(shell, opener);
  buildApplication(shell, opener);
  buildAssistant(shell, opener, ports);
  buildNotes(shell, opener);
  publish({ __orvane: pageHandle(shell) }); // the library adds its player to it
  buildWorkspace(shell, opener, ports);
  startServices(shell);
  registerPanels(shell, opener);
  showDigestWhenReady(shell);
  void make.runCardPass().catch((error) => console.warn('[cards]', error));
  make.startCardRunner();

  registerMainWindows(shell, opener);
  const player = shell.library.audioPlayer;
  shell.preview = make.openFilePreview(make.isStandIn(player) ? {} : { playAudio: player.open });
  panelManager.register({ ...shell.preview, id: 'file-preview', destroy: shell.preview.close });
  registerSideWindows(shell);
  void maybeStartFirstStepsTour(shell);
  return handles(shell, opener);
}

function startServices({ toasts }: Shell): void {
  setWriteHistory(make.openWriteHistory);
  void make
    .followTokenLimit()
    .then(make.bootNoteIndex)
    .catch((error) => console.error('[vault-index]', error));
  make.startCompiledWiki();
  void make.detectOrganizationSystem().catch((error) => console.warn('[organisation]', error));
  make.installUpdateToasts(toasts);
  make.createRegistryBlockedBanner();
}

/** Those that others open by name. */
function registerPanels(shell: Shell, opener: Opener): void {
  const { hub, reader, commandBar } = shell;
  let isHubOpen = false;
  panelManager.register({
    id: 'vault-hub',
    open(): void {
      isHubOpen = true;
      void hub.show();
    },
    close(): void {
      isHubOpen = false;
      hub.hide();
    },
    isOpen: () => isHubOpen,
    destroy(): void {
      isHubOpen = false;
      hub.destroy();
    },
  });
  panelManager.register({ ...reader, id: 'note-reader', destroy: reader.close });
  panelManager.register({ ...commandBar, id: 'command-bar', destroy: commandBar.close });
  const assistants = make.mountAssistantsPanel({
    clients: make.mcpClientsPort(),
    openAiProposals: () => opener.review({ filter: 'ia' }),
    captures: make.createMcpCaptureSource(),
  });
  panelManager.register({ ...assistants, id: 'process' });
  shell.pages = make.createKivoPagesPanel(createPagesPort(shell, opener));
  panelManager.register({ ...shell.pages, id: 'kivo-pages' });
}

/** What the start of the page and its probes work with. */
function handles(shell: Shell, opener: Opener) {
  return {
    promptModal: shell.promptModal,
    firmwarePanel: shell.firmwarePanel,
    shortcutsOverlay: shell.shortcutsOverlay,
    toasts: shell.toasts,
    partnerPin: shell.partnerPin,
    partnerPicker: shell.partnerPicker,
    folderTree: shell.folderTree,
    vaultSwitcher: shell.vaultSwitcher,
    modeSwitcher: shell.modes,
    onboardingTour: shell.tour,
    onboardingSetup: shell.setup,
    nodeContextMenu: shell.nodeMenu,
    dailyObj: shell.daily.dailyObj,
    briefing: shell.daily.briefing,
    vaultOverlays: shell.overlays,
    vaultHub: shell.hub,
    settingsPanel: shell.settings,
    synth: shell.synthesis,
    pdfIngest: shell.ingest._pdfIngest,
    /** Always empty: the command bar is reached through its handle. */
    commandBar: null,
    srSys: shell.sr,
    xpSys: shell.xp,
    streakSys: shell.streak,
    suggestions: shell.suggestions,
    noteReader: shell.reader,
    inlinePrompt: shell.inlinePrompt,
    vaultOps: shell.vaultOps,
    infoPanel: shell.infoPanel,
    flashcardsReviewer: shell.flashcards,
    bibliothequePanel: shell.library.bibliothequePanel,
    audioPlayer: shell.library.audioPlayer,
    filePreview: shell.preview,
    filterRail: shell.filterRail,
    newNotePulse: shell.newNotes,
    inboxTriagePanel: shell.review,
    kivoPanel: null,
    sessionPill: shell.sessionPill,
    quickActions: shell.quickActions,
    renderInfoPanel: (id: string) => shell.infoPanel.render(id),
    openNoteInReader: opener.note,
    _rebuildSRVisualCache: () => shell.sr.rebuildVisualCache(),
  };
}
