// Wikilinks, colours and blocks drawn in the text.

import type { Extension } from '@codemirror/state';

export { colorSpanMarks } from './colors.ts';
export { htmlPreviewBlocks } from './html-preview.ts';
export { isDrawnFence, sciBlocks } from './sci.ts';
export { wikilinkCompletion, wikilinkMarks } from './wikilinks.ts';

/**
 * An empty array is a valid extension that adds nothing, so an editor can list these three without
 * any effect.
 */
export const quizCards: Extension = [];
export const visualFigureBlocks: Extension = [];
export const visualMinis: Extension = [];
