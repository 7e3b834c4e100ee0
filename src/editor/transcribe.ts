// Images of text, written out by the user's vision model. Not possible yet: no image offers it.

import type { Extension } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

export const transcribeHook: Extension = [];

/** False when there is nothing to pick an image for. */
export const pickAndTranscribeImage = (_view: EditorView): boolean => false;
