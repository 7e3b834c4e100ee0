// Which heading `#name` means: its own words, or those words as an address writes them.

import { wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { fencedStretches } from './fences.ts';

/** Two names with the same key mean the same heading. */
export function headingKey(name: string): string {
  return wikilinkKey(name).replace(/[^\p{L}\p{N}]+/gu, '');
}

/** What a link says behind its note: `[[Note#Heading]]`. */
export function headingOfLink(target: string): string {
  const at = target.indexOf('#');
  return at === -1 ? '' : target.slice(at + 1).trim();
}

/** Where the line of the heading begins in the source of its note; -1 when there is none. */
export function headingStart(text: string, name: string): number {
  const wanted = headingKey(name);
  if (wanted === '') return -1;
  const fences = fencedStretches(text);
  for (const { index, 1: words = '' } of text.matchAll(/^#{1,6}[ \t]+(.+)$/gm)) {
    const isCode = fences.some(({ start, end }) => index >= start && index < end);
    if (headingKey(words) === wanted && !isCode) return index;
  }
  return -1;
}
