// Wikilinks, colours and blocks drawn in the text. Nothing is drawn yet: the editor shows Markdown.

import type { CompletionSource } from '@codemirror/autocomplete';
import type { EditorState, Extension } from '@codemirror/state';

/** Marks wikilinks in source mode. */
export const wikilinkMarks = (_resolveLink: (target: string) => boolean): Extension => [];

/** Offers titles behind `[[`. */
export const wikilinkCompletion =
  (_noteTitles: () => readonly string[]): CompletionSource =>
  () =>
    null;

export const colorSpanMarks = (): Extension => [];

export const htmlPreviewBlocks: Extension = [];
export const sciBlocks: Extension = [];
export const quizCards: Extension = [];
export const visualFigureBlocks: Extension = [];
export const visualMinis: Extension = [];

/** Whether a drawing stands for the fence that starts at `from` while the cursor is elsewhere. */
export const isDrawnFence = (_state: EditorState, _from: number): boolean => false;
