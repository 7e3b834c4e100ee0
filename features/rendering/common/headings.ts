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
  const heading = wanted && headingsIn(text).find(({ words }) => headingKey(words) === wanted);
  return heading ? heading.start : -1;
}

export interface WrittenHeading {
  /** Offset of its line. */
  start: number;
  level: number;
  words: string;
}

export function headingsIn(text: string): WrittenHeading[] {
  const fences = fencedStretches(text);
  let at = 0;
  return Array.from(text.matchAll(/^(#{1,6})[ \t]+(.+)$/gm), ({ index, 1: marks, 2: words }) => ({
    start: index,
    level: marks!.length,
    words: words!,
  })).filter(({ start }) => {
    while (fences[at] && fences[at]!.end <= start) at++;
    return !fences[at] || start < fences[at]!.start;
  });
}
