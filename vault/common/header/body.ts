// A note's own text, without its header.

import { cutAtWord, oneLine } from '#base/common/prose/cuts.ts';
import { frontmatterBody, frontmatterSpan } from './frontmatter.ts';

/** Composed (NFC), so that the same text has the same fingerprint on every system. */
export function normalizedNoteBody(text: string): string {
  return frontmatterBody(text.normalize('NFC'));
}

/** The beginning of a note on one line, without its main heading. Empty when its header never ends. */
export function noteExcerpt(text: string, most: number): string {
  const { reason } = frontmatterSpan(text);
  if (reason === 'unclosed' || reason === 'too-long') return '';
  const body = oneLine(frontmatterBody(text).replace(/^\s*# +\S.*/, ''));
  return cutAtWord(oneLine(body.replace(/…|\.{3,}/g, ' ')), most);
}
