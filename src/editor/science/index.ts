// Help with formulas and molecules. There is none yet.

import type { CompletionSource } from '@codemirror/autocomplete';
import type { Extension } from '@codemirror/state';

export const scienceCompletion: CompletionSource = () => null;

/** Shows the formula under the cursor, with its theme. */
export const mathPreviewTooltip: Extension = [];
