// A note's own text, without its header.

import { cutAtWord, oneLine } from '#base/common/prose/cuts.ts';
import { frontmatterBody, frontmatterSpan } from './frontmatter.ts';

/** Signs by which Orvane knows what it wrote, each on a line of its own. */
const OWN_SIGN = /^[ \t]*<!--\s*(?:orvane-autogen|kivo:(?:page|code|notes)):.*?-->[ \t]*(?=\r?$)/gm;

/** The text as people read it. Every line stays where it was. */
export function withoutOwnSigns(text: string): string {
  return text.includes('<!--') ? text.replace(OWN_SIGN, '') : text;
}

/** Composed (NFC), so that the same text has the same fingerprint on every system. */
export function normalizedNoteBody(text: string): string {
  return frontmatterBody(text.normalize('NFC'));
}

/** The beginning of a note on one line, without its main heading. Empty when its header never ends. */
export function noteExcerpt(text: string, most: number): string {
  const { reason } = frontmatterSpan(text);
  if (reason === 'unclosed' || reason === 'too-long') return '';
  const body = oneLine(withoutOwnSigns(frontmatterBody(text)).replace(/^\s*# +\S.*/, ''));
  return cutAtWord(oneLine(body.replace(/…|\.{3,}/g, ' ')), most);
}
