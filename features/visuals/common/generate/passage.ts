// The text that a model is shown of a note.

import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { VISUAL_LIMITS } from '../spec/format.ts';
import { embedsOfDrawings } from '../text/embeds.ts';

/** What is shown of a passage that may be too long: it ends with a whole word where it can. */
export function boundPassage(
  text: string,
  wholeNote: boolean,
): { text: string; truncated: boolean } {
  const limit = VISUAL_LIMITS[wholeNote ? 'wholeNoteChars' : 'selectionChars'];
  if (text.length <= limit) return { text, truncated: false };
  let cut = limit;
  while (cut > limit - 200 && !/\s/.test(text[cut]!)) cut--;
  if (cut === limit - 200) cut = limit;
  if (/[\ud800-\udbff]/.test(text[cut - 1]!)) cut--;
  return { text: text.slice(0, cut), truncated: true };
}

/** The note without its header and without drawings. */
export function drawableBody(note: string): string {
  return withoutDrawings(frontmatterBody(note));
}

export function withoutDrawings(text: string): string {
  return embedsOfDrawings(text).reduceRight(
    (rest, { start, end }) => rest.slice(0, start) + rest.slice(end),
    text,
  );
}
