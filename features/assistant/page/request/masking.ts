// A request without what it only quotes: rules about its words must not read the words of others.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { foldForMatch } from '#base/common/prose/fold.ts';
import { MASK_SIGN } from './lexicon.ts';
import type { TitleMatcher } from './titles.ts';

/** What is looked at of a request. */
const ANALYSIS_MAX_CHARS = 2000;

const QUOTED = /«([^«»\n]{2,200})»|“([^“”\n]{2,200})”|"([^"\n]{2,200})"/g;
const LINK = /\[\[[^[\]\n]{1,200}\]\]/g;

/** Quotations and [[links]] become a sign. */
export function maskQuotedSpans(text: string): string {
  const sign = ` ${MASK_SIGN} `;
  return cutText(text, ANALYSIS_MAX_CHARS).replace(LINK, sign).replace(QUOTED, sign);
}

/** Not those within a [[link]]: they belong to the name of the note. */
export function quotedPhrases(text: string): string[] {
  const found = cutText(text, ANALYSIS_MAX_CHARS).replace(LINK, MASK_SIGN).matchAll(QUOTED);
  return Array.from(found, ([, ...inner]) => inner.find(Boolean)?.trim() ?? '').filter(Boolean);
}

/** Folded, on one line, and without the titles of notes. */
export function maskRequestText(text: string, titles?: TitleMatcher | null): string {
  const masked = oneLine(foldForMatch(maskQuotedSpans(text)));
  return titles ? titles.mask(masked) : masked;
}
