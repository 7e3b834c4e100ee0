// Hold the place of panels and services that do not exist yet: they open nothing and answer
// nothing. When the real one comes, `factories.ts` names it instead and its stand-in goes.

import type { VaultOverlays } from './input.ts';

/** A factory's options are the shell's side of its contract: see `compose.ts`. */
type Options = object;

export interface PanelHandle {
  open(...args: unknown[]): void;
  close(): void;
  toggle(): void;
  isOpen(): boolean;
  refresh(): void;
  destroy(): void;
}

const nothing = () => {};

const placeholders = new WeakSet<object>();

/** Nobody is sent to a panel that opens nothing. */
export const isStandIn = (made: object): boolean => placeholders.has(made);

function panel<More extends object>(more: More): PanelHandle & More {
  const made = {
    open: nothing,
    close: nothing,
    toggle: nothing,
    isOpen: () => false,
    refresh: nothing,
    destroy: nothing,
    ...more,
  };
  placeholders.add(made);
  return made;
}

const emptyPanel = (): PanelHandle => panel({});

/** Rows of the command bar. */
function provider(id: string) {
  return (_options?: Options) => ({ id, list: (): never[] => [] });
}

const emptyPanelFactory = (_options?: Options) => emptyPanel();

// Notes and the vault

export const createSetupCard = (_options: Options) => ({ recompute: nothing });
export const setupStepDetectors = (_options: Options): unknown => null;
export const isSetupRelevantPath = (_path: string, _sourceIndex: string) => false;
export const createReviewModal = emptyPanelFactory;
export const createTensionViews = (_options: Options) => ({
  tensionsPanel: emptyPanel(),
  evidenceResults: emptyPanel(),
  synthesisResults: emptyPanel(),
});
export const walkMarkdown = async (_folder: string): Promise<string[]> => [];
export const isStarterOrTemplatePath = (_path: string) => false;

// The scene

export const createVaultOverlays = (): VaultOverlays => ({
  isOn: () => false,
  setTensions: async () => {},
  setLacunes: async () => {},
  getStats: () => ({ tensionCount: 0, lacuneCount: 0 }),
  ghosts: [],
  ghostMeta: () => null,
  triggerGhostClick: nothing,
});
/** What a note's menu offers and nothing answers yet. */
export const UNAVAILABLE_NODE_ACTIONS = ['publish'];
export const createFilterRail = emptyPanelFactory;

// The hub and the application

export const createSessionPill = (_callbacks: Options) => ({
  refresh: nothing,
  hide: nothing,
  show: nothing,
});
export const createQuickActions = emptyPanelFactory;
export const pickDocumentsForIngest = async (): Promise<void> => {};
export const createFeedbackModal = emptyPanelFactory;
export const installUpdateToasts = (_toasts: unknown): void => {};
export const createChangelogPopup = emptyPanelFactory;
export const createChangelogBadge = (_options: Options) => ({
  markUnread: (_version: string): void => {},
  markRead: nothing,
  isUnread: () => false,
});
export const latestChangelogEntry = (): { version: string } | null => null;
export const nextUnreadChangelogEntry = (_version: string | null): { version: string } | null =>
  null;
export const createGuidedTour = () => panel({ replay: (_variant?: string): void => {} });
export const createSetupWizard = (_options: Options) => panel({ replay: nothing });
export const openDemoUniverse = async (): Promise<void> => {};

// The assistant

export const createArtifactDeps = () => ({ page: null as unknown, code: null as unknown });
export const createChatController = (_hooks: Options): unknown => null;
export const createChatTools = (_hooks: Options) => ({
  webFetch: async (_url: string): Promise<unknown> => null,
});
export const mountKivoChatPanel = (_controller: unknown) =>
  panel({
    el: null as HTMLElement | null,
    mode: (): string | null => null,
    attach: (_files: readonly File[]): void => {},
  });
export const createKivoOrb = (_options: Options): void => {};
export const bindCommandBarKeys = (_options: Options): void => {};
export const mountCrawlerPanel = (_options: Options) => panel({ el: null as HTMLElement | null });
export const mountCrawlerRobot = (_view: unknown): void => {};
export const createCrawlerAutoOpen = (_options: Options) => ({
  observe: (_event: unknown): void => {},
  dispose: nothing,
});
export const instrumentWebTools = <Tools extends object>(tools: Tools, _options: Options) => ({
  tools,
});
export const mountKivoPanel = (_options: Options): void => {};
export const firmwareProvider = provider('firmware');
export const partnerCommandProvider = provider('partner');
export const decisionAidProvider = provider('decision-aid');
export const decideExportProvider = provider('decide-export');
export const ingestSourcesProvider = provider('ingest-sources');
export const createKivoPagesPanel = (_port: Options) =>
  panel({
    show: (_html: string, _slug: string): void => {},
    showCode: (_result: object): void => {},
  });
export const saveKivoPage = async (_page: Options): Promise<unknown> => ({
  ok: false,
  error: 'no_bridge',
});
export const openNoteAndWait = async (
  _path: string,
  _passage: string,
  _options: Options,
): Promise<string> => 'unavailable';
export const startMcpBroker = (_options: Options): void => {};
export const mountAssistantsPanel = emptyPanelFactory;
export const mcpClientsPort = (): unknown => null;
export const createMcpCaptureSource = () => ({
  load: async (): Promise<{ ok: boolean; items: { id: string }[] }> => ({ ok: false, items: [] }),
  accept: async (_items: readonly { id: string }[]): Promise<{ done: string[] }> => ({ done: [] }),
});
export const installActionDispatcher = (_options: Options): void => {};
export const dispatchAppAction = async (
  _actionId: string,
  _params: object,
  _options: { surface: string },
): Promise<{ status: string; error?: string }> => ({
  status: 'error',
  error: 'unavailable — registre non installé',
});
export const PANEL_ACTION_IDS: Readonly<Record<string, string>> = {
  process: 'assistants.open',
  tensions: 'tensions.open',
  flashcards: 'revision.open',
  library: 'library.open',
  resurface: 'resurface.open',
  ingest: 'ingest.link',
  settings: 'settings.open',
};
export const safeNotePath = (_value: unknown): string | null => null;
export const createShadowRiskLogger = (): unknown => null;
export const classifyCommandIntent = async (
  _text: string,
): Promise<{ intent: string; payload: string } | null> => null;
export const runCardPass = async (): Promise<void> => {};
export const startCardRunner = (): void => {};
export const buildMorningDigest = async (): Promise<{
  ok: boolean;
  html?: string;
  slug?: string;
}> => ({ ok: false });

// Knowledge from sources

export const setupIngest = (_options: Options) => ({
  _pdfIngest: {
    openLink: (_url?: string): void => {},
    openText: nothing,
    openRunning: nothing,
  },
  _autoAtomizeDeps: {
    complete: async (_request: unknown, _quiet?: boolean): Promise<unknown> => null,
  },
});
export const mountFirstValueCard = (
  _host: HTMLElement,
  _deps: Options,
  _callbacks: Options,
): unknown => null;
export const buildResearchNotes = (
  _research: unknown,
  _options: Options,
): { path: string; content: string; title?: string }[] => [];
export const autoAtomizeAfterIngest = async (_options: Options): Promise<{ cards: number }> => ({
  cards: 0,
});
export const researchFolderName = (question: string) => question.slice(0, 80) || 'Recherche';
export const startCompiledWiki = (): void => {};

// Learning, thinking and the library

export const initDailyResurface = (_options: Options) => ({
  dailyObj: {
    peek: (): { date: string; objectives: unknown[] } | null => null,
    toggleDone: (_id: string): void => {},
    regenerate: async (): Promise<{ objectives: unknown[] } | null> => null,
    getToday: async (): Promise<{ date: string; objectives: unknown[] } | null> => null,
    onChange: (_listener: () => void) => nothing,
    detectCompletions: (_paths: readonly string[]): { text: string; doneNote: string }[] => [],
  },
  dailyResurface: { show: nothing },
  briefing: null as unknown,
});
export const createSrScheduler = (_options: Options) => ({
  dueCount: () => 0,
  load: nothing,
  save: nothing,
  rebuildVisualCache: nothing,
});
export const createXpStore = () => ({
  load: nothing,
  award: (_reason: string, _details?: { amount?: number; note?: string }): void => {},
  get: (): unknown => null,
  onChange: (_listener: () => void) => nothing,
});
export const createStreakStore = () => ({
  load: nothing,
  record: nothing,
  get: () => ({ current: 0, longest: 0 }),
  reconcile: nothing,
  onChange: (_listener: () => void) => nothing,
});
export const createFlashcardsReviewer = emptyPanelFactory;
export const createWrappedFeature = (_options: Options) => ({ wrappedPanel: emptyPanel() });
export const addCognitiveXp = <State>(state: State, _action: string, _meta: object): State => state;
export const firstQuizDeck = (
  _text: string,
  _path: string,
  _title: string,
): { deckId: string } | null => null;
export const syncQuizDeck = (_deck: { deckId: string }) => false;
export const getFlashcardDeck = (_id: string): unknown => null;
export const upsertGeneratedDeck = (_deck: object): unknown => null;
export const recordFirstValue = (_path: string): void => {};
export const createPromptModal = () =>
  panel({
    openFirmware: (_id: string): void => {},
    openPartner: (_id: string): void => {},
    openDecisionAid: (_id: string): void => {},
  });
export const initFirmwarePanel = (_options: Options) => ({ _firmwarePanel: emptyPanel() });
export const createPartnerPinBadge = () => ({
  getPinned: (): string | null => null,
  setPinned: (_id: string | null): void => {},
  refresh: nothing,
});
export const createPartnerPicker = emptyPanelFactory;
export const createSynthesisPanel = () => emptyPanel();
export const createLibraryService = (_options: Options) => ({
  bibliothequePanel: emptyPanel(),
  audioPlayer: emptyPanel(),
});
export const setCouncilPrefill = (_text: string): void => {};
