// Hold the place of what note panes will use and what does not exist yet: nothing happens. When the
// real one comes, `services.ts` names it instead and its stand-in goes.

import type { EditorView } from '@codemirror/view';

// Rendered notes

export const mountVisualEmbeds = (_root: HTMLElement, _note: HostNote): void => {};
export const enhanceQuizBlocks = (_root: HTMLElement, _note: HostNote): void => {};

export interface HostNote {
  hostPath: string;
  hostMarkdown: string;
}

export const isVisualNote = (_path: string | null, _text: string | null): boolean => false;
export const VISUAL_LIMITS = { selectionChars: 8000 } as const;

// Rewriting and drawing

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

export interface VisualizeController {
  visualize(passage: { range?: { from: number; to: number } }): void;
  isOpen(): boolean;
  close(): void;
  destroy(): void;
}

/** Without it notes do not offer to be drawn. */
export const createVisualizeController:
  | ((options: VisualizeOptions) => VisualizeController)
  | undefined = undefined;

export const setCouncilPrefill = (_text: string): void => {};

// Around the reader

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
