// What the hub shell holds: every component that others reach through it. The record fills while
// the shell is composed; callbacks read it when they are called, when all of it is there.

import type { ToastStack } from '#base/ui/toasts.ts';
import type { ModeSwitcher } from '../mode-switcher.ts';
import type { NavHistory } from '../nav-history.ts';
import type { createShortcutsOverlay } from '../shortcuts-overlay.ts';
import type * as factories from './factories.ts';
import type { HubShellInput, VaultOverlays } from './input.ts';

type Factories = typeof factories;

/** What a factory makes. */
type Made<Name extends keyof Factories> = Factories[Name] extends (...args: never[]) => infer Thing
  ? Thing
  : never;

export interface Shell {
  readonly input: HubShellInput;
  toasts: ToastStack;
  modes: ModeSwitcher;
  history: NavHistory;
  shortcutsOverlay: ReturnType<typeof createShortcutsOverlay>;
  overlays: VaultOverlays;

  promptModal: Made<'createPromptModal'>;
  firmwarePanel: Made<'initFirmwarePanel'>['_firmwarePanel'];
  partnerPin: Made<'createPartnerPinBadge'>;
  partnerPicker: Made<'createPartnerPicker'>;
  folderTree: Made<'createPanelRegistry'>['_folderTree'];
  vaultSwitcher: Made<'createPanelRegistry'>['_vaultSwitcher'];
  seedTreeFromDisk: Made<'createPanelRegistry'>['seedTreeFromDisk'];
  /** Notes that were written behind their backs become known to the graph and to the tree. */
  learnNotes: Made<'createPanelRegistry'>['learnNotes'];
  colorGroups: Made<'createColorGroupsPanel'>;
  tour: Made<'createGuidedTour'>;
  setup: Made<'createSetupWizard'>;
  changelogPopup: Made<'createChangelogPopup'>;
  changelogBadge: Made<'createChangelogBadge'>;
  nodeMenu: Made<'createNodeContextMenu'>;
  daily: Made<'initDailyResurface'>;
  tensions: Made<'createTensionViews'>;
  feedback: Made<'createFeedbackModal'>;
  hub: Made<'createVaultHub'>;
  settings: Made<'createSettingsPanel'>;
  artifacts: Made<'createArtifactDeps'>;
  chatHooks: object;
  chat: Made<'mountKivoChatPanel'>;
  synthesis: Made<'createSynthesisPanel'>;
  ingest: Made<'setupIngest'>;
  crawler: Made<'mountCrawlerPanel'>;
  commandBar: Made<'createCommandBar'>;
  sr: Made<'createSrScheduler'>;
  xp: Made<'createXpStore'>;
  streak: Made<'createStreakStore'>;
  srStatus: Made<'createSrStatusPanel'>;
  suggestions: Made<'createStructureSuggestions'>;
  reader: Made<'createNoteReader'>;
  inlinePrompt: Made<'createInlinePrompt'>;
  vaultOps: Made<'createVaultOps'>;
  split: Made<'createSplitNotes'>;
  infoPanel: Made<'createNodeInfoPanel'>;
  flashcards: Made<'createFlashcardsReviewer'>;
  library: Made<'createLibraryService'>;
  filterRail: Made<'createFilterRail'>;
  newNotes: Made<'createNewNoteToasts'>;
  review: Made<'createReviewModal'>;
  wrapped: Made<'createWrappedFeature'>['wrappedPanel'];
  sessionPill: Made<'createSessionPill'>;
  quickActions: Made<'createQuickActions'>;
  gallery: Made<'createFolderGallery'>;
  pages: Made<'createKivoPagesPanel'>;
  preview: Made<'openFilePreview'>;
  /** The assistant may use the web, as the settings say now. */
  webAllowed: boolean;
}

/** What people call a note: its title, else its file name. */
export function noteTitle({ input }: Shell, id: string): string {
  return input.nodeById.get(id)?.title || fileTitle(id);
}

export function fileTitle(path: string): string {
  return (path.split('/').pop() ?? path).replace(/\.md$/i, '');
}
