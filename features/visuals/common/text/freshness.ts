// Whether a drawing still says what its source says.

import type { VisualAnchor } from '../spec/format.ts';
import { anchorMatches } from './anchors.ts';
import { withoutInlineEmbeds } from './edits.ts';

export type AnchorFreshness = 'fresh' | 'stale' | 'source-missing';

/** `text` is null when there is no source any more. */
export function anchorFreshness(text: string | null, anchor: VisualAnchor): AnchorFreshness {
  if (text === null) return 'source-missing';
  if (anchorMatches(text, anchor)) return 'fresh';
  // A drawing put before a full stop leaves a blank there. The words are still the same.
  const before = textBefore(text);
  return before !== text && anchorMatches(before, anchor) ? 'fresh' : 'stale';
}

let last = { text: '', before: '' };

/** Kept for the next figure of the note. */
function textBefore(text: string): string {
  if (last.text !== text) last = { text, before: withoutInlineEmbeds(text) };
  return last.before;
}
