// Lists of folded phrases, separated by commas, as patterns.

import { phraseList } from '#base/common/prose/word-lists.ts';

export function phrases(list: string): string {
  return phraseList(list).join('|');
}

/** Finds one of them as whole words. */
export function anywhere(list: string): RegExp {
  return new RegExp(`\\b(?:${phrases(list)})\\b`);
}
