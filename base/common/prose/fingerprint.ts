// Short marks of a text, by which stored work is known to belong to it still.

import { fnv1a32 } from '../fnv1a.ts';

export function textHash(text: string): string {
  return fnv1a32(text).toString(36);
}

/** The hash, then the length of the text: two texts of different length never share it. */
export function textFingerprint(text: string): string {
  return textHash(text) + text.length.toString(36);
}
