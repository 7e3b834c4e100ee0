// Small rules that make Markdown quicker to type. There are none yet.

import type { Extension } from '@codemirror/state';

/** Hides `## ` while the title is typed behind it. */
export const freshHeadingMarker: Extension = [];
export const fenceAutoClose: Extension = [];

/** Enter on an item without text ends its list. */
export const listContinuation: Extension = [];
