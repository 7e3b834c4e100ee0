// Hold the place of what note panes will use and what does not exist yet: nothing happens. When the
// real one comes, `services.ts` names it instead and its stand-in goes.

import type { EditorView } from '@codemirror/view';

export interface StoredMedia {
  rel: string;
  snippet: string;
}

export interface MediaImporter {
  store(noteId: string, files: readonly File[]): Promise<StoredMedia[]>;
  importAtCursor(view: EditorView, files: readonly File[], at: number): Promise<StoredMedia[]>;
  announce(items: readonly StoredMedia[]): void;
}

export const mediaImporter = (): MediaImporter | null => null;

// Rendered notes

export const enhanceRenderedNote = (_root: HTMLElement, _options: { animate: boolean }): void => {};
export const mountVisualEmbeds = (_root: HTMLElement, _note: HostNote): void => {};
export const enhanceQuizBlocks = (_root: HTMLElement, _note: HostNote): void => {};

export interface HostNote {
  hostPath: string;
  hostMarkdown: string;
}

export const isVisualNote = (_path: string | null, _text: string | null): boolean => false;
export const VISUAL_LIMITS = { selectionChars: 8000 } as const;

// Rewriting and drawing

export interface ImprovePanelOptions {
  sheet: HTMLElement;
  noteTitle(): string | null;
  lang(): string;
  /** False when the text it would replace has changed. */
  apply(text: string): boolean;
  restoreFocus(): void;
}

export const createNoteImprovePanel = (_options: ImprovePanelOptions) => ({
  open(_passage: { text: string; scope: 'selection' | 'note' }): void {},
  close(): void {},
  isOpen: () => false,
  destroy(): void {},
});

export interface VisualizeOptions {
  sheet: HTMLElement;
  mount: HTMLElement;
  nodes: object;
  hostPath(): string | null;
  markdown(): string | null;
  editView(): EditorView | null;
  restoreFocus(): void;
  reload(): void;
  lang(): string;
}

export const createVisualizeController = (_options: VisualizeOptions) => ({
  visualize(_passage: { range?: { from: number; to: number } }): void {},
  isOpen: () => false,
  close(): void {},
  destroy(): void {},
});

// Files dropped on the page

export const mediaDrop = {
  isMediaOnlyDrag: (_items: Iterable<DataTransferItem>): boolean => false,
  splitDroppedMedia: (
    files: readonly File[],
    _pane: { open: boolean; mode: 'read' | 'edit' },
  ): { media: File[]; rest: File[] } => ({ media: [], rest: [...files] }),
  unhandledMedia: (_event: Event, files: readonly File[]): File[] => [...files],
  markMediaHandled: (_event: Event, _files: readonly File[]): void => {},
  markDropConsumed: (_event: Event): void => {},
  appendMediaSnippets: (text: string, _snippets: readonly string[]): string => text,
};

export async function copyToClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

export const setCouncilPrefill = (_text: string): void => {};

// Around the reader

/** Just made in the folder tree, and not written in yet. */
export const isFreshNote = (_path: string): boolean => false;
export const forgetFreshNote = (_path: string): void => {};
/** True once for a fresh note whose title is to be named first. */
export const consumeTitleFocus = (_path: string): boolean => false;
export const isEmptyNoteContent = (text: string): boolean => text.trim() === '';

export const mountNearNotesSection = (
  _foot: HTMLElement,
  _options: { openNote(path: string): void },
) => ({ show(_path: string): void {}, hide(): void {} });

export type PublishStatus =
  { kind: 'unpublished' } | { kind: 'published'; slug: string; url: string };
export const publishStatusOf = async (_target: {
  kind: 'note';
  path: string;
}): Promise<PublishStatus> => ({ kind: 'unpublished' });
export const buildPublishMenuItems = (
  _status: PublishStatus,
  _target: { kind: 'note'; path: string },
): HTMLElement[] => [];
