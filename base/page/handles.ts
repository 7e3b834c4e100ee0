// Panels that others need to reach, registered once by whoever builds them. Until then, and in
// pages that lack them, the answer is null and the caller does without.

export interface PromptModalHandle {
  openPartner(partnerId: string): void;
  openDecisionAid(aidId: string): void;
}

export interface FirmwarePanelHandle {
  open(): void;
  openModel(modelId: string): void;
}

export interface PartnerPinHandle {
  getPinned(): string | null;
  setPinned(partnerId: string | null): void;
}

export interface IngestPanelHandle {
  openDocument(path: string): void;
  dropToInbox(files: readonly File[]): void;
}

export interface KivoChatPanelHandle {
  isOpen(): boolean;
  attach(files: readonly File[]): void;
}

export interface CommandBarHandle {
  open(query?: string): void;
  close(): void;
}

export interface InlinePromptHandle {
  /** Null when the user cancelled. */
  ask(question: {
    title: string;
    value?: string;
    placeholder?: string;
    okLabel?: string;
  }): Promise<string | null>;
}

export interface ReaderContext {
  /** Path of the note in the reader. */
  getCurrentId(): string | null;
  getSelectedText(): string | null;
}

export interface NavHistoryHandle {
  /** False when there is nowhere to go. */
  back(): boolean;
  forward(): boolean;
}

export const [setPromptModal, getPromptModal] = handle<PromptModalHandle>();
export const [setFirmwarePanel, getFirmwarePanel] = handle<FirmwarePanelHandle>();
export const [setPartnerPin, getPartnerPin] = handle<PartnerPinHandle>();
export const [setIngestPanel, getIngestPanel] = handle<IngestPanelHandle>();
export const [setKivoChatPanel, getKivoChatPanel] = handle<KivoChatPanelHandle>();
export const [setCommandBar, getCommandBar] = handle<CommandBarHandle>();
export const [setInlinePrompt, getInlinePrompt] = handle<InlinePromptHandle>();
export const [setReaderContext, getReaderContext] = handle<ReaderContext>();
export const [setNavHistory, getNavHistory] = handle<NavHistoryHandle>();
/** Shows every recent change of the vault. */
export const [setWriteHistory, getWriteHistory] = handle<() => Promise<void>>();

const [setDueGetter, getDueGetter] = handle<() => number>();
const [setInboxGetter, getInboxGetter] = handle<() => number>();
const [setDockToggle, getDockToggle] = handle<() => void>();
const [setCoreHandler, getCoreHandler] = handle<(visible: boolean) => void>();
const [setPaneGetter, getPaneGetter] = handle<() => string | null>();

export const setSrDueCountGetter = setDueGetter;
/** Cards that are due for review now. */
export const srDueCount = () => getDueGetter()?.() ?? 0;

export const setInboxCountGetter = setInboxGetter;
export const inboxCount = () => getInboxGetter()?.() ?? 0;

export const setKivoDockToggle = setDockToggle;
/** False when the page has no dock: the caller opens the chat panel instead. */
export function toggleKivoDock(): boolean {
  const toggle = getDockToggle();
  toggle?.();
  return toggle !== null;
}

export const setTryskVisibilityHandler = setCoreHandler;
/** Shows or hides the core object of the 3D scene. */
export const setTryskVisible = (visible: boolean) => getCoreHandler()?.(visible);

export const setPaneIdGetter = setPaneGetter;
/** Path of the note in the second pane. */
export const getPaneCurrentId = () => getPaneGetter()?.() ?? null;

/** What one part of the page registers and others ask for; null until then. */
export function handle<Handle>(): [set: (handle: Handle) => void, get: () => Handle | null] {
  let current: Handle | null = null;
  return [
    (next) => {
      current = next;
    },
    () => current,
  ];
}
