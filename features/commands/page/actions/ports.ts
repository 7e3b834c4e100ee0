// What the window can do for the actions. Whoever puts the window together hands in what exists.

export interface ActionPorts {
  openRevision?(): unknown;
  showFlashcards?(path?: string): unknown;
  /** False when nothing is due: the list of decks is shown then. */
  startRevision?(): boolean;
  takeQuiz?(path: string): Answer<'no-quiz' | 'not-found'>;
  showTensions?(): unknown;
  openLibrary?(): unknown;
  showBibliotheque?(): unknown;
  openMap?(): unknown;
  openNote?(path: string): unknown;
  noteExists?(path: string): boolean;
  folderExists?(path: string): Promise<boolean>;
  /** The whole note without a passage. */
  visualize?(path: string, passage?: string): Answer<'not-found' | 'passage-not-found'>;
  addDocument?(): unknown;
  /** At the first tab unless one is named. */
  openSettings?(tab?: string): unknown;
  showSettings?(): unknown;
  trashNote?(path: string, options: { tool: string }): boolean | Promise<boolean>;
  showAssistants?(): unknown;
  /** What a tool of a connected server says; rejects with what it complains of. */
  askServerTool?(server: string, tool: string, given: object): Promise<string>;
  showResurface?(): unknown;
  showWriteHistory?(): unknown;
  /** The name that the note has now; null when it could not be renamed. */
  renameNote?(path: string, name: string): Promise<string | null>;
  moveNote?(path: string, folder: string): Answer;
  toggleMapFocus?(): unknown;
  /** Of the folder itself, or of one below it. */
  holdsNotes?(folder: string): boolean;
  regenerateMocInFolder?(folder: string): unknown;
  openIngestLink?(url?: string): unknown;
  showAskKivo?(): unknown;
  showReview?(): unknown;
  showVaultLinker?(): unknown;
  showFirmware?(): unknown;
  showInboxTriage?(): unknown;
  showReorg?(): unknown;
  showFeedback?(): unknown;
  showDashboard?(): unknown;
  showWrapped?(): unknown;
  openModeSwitcher?(): unknown;
  toggleFilterRail?(): unknown;
  toggleFolderTree?(): unknown;
  toggleLayout?(): unknown;
  resetView?(): unknown;
  regenerateDailyObjectives?(): unknown;
  replayOnboarding?(): unknown;
  replayFullTour?(): unknown;
  showChangelog?(): unknown;
  showShortcuts?(): unknown;
  navBack?(): unknown;
  navForward?(): unknown;
  showVaultSwitcher?(): unknown;
  clearSelection?(): unknown;
  hasSelection?(): boolean;
  /** For the folder of the selected note. */
  regenerateMoc?(): unknown;
}

type Outcome<Failure extends string> = 'ok' | 'unavailable' | Failure;
type Answer<Failure extends string = never> = Outcome<Failure> | Promise<Outcome<Failure>>;
