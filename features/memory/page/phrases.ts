// Phrases looked for in what people say, whatever its accents and punctuation.

import { foldLetters } from '#base/common/prose/letters.ts';

/** Plain words with one blank between them, and one at each end. */
export function foldToPhrases(text: string): string {
  const words = foldLetters(text).replace(/[^a-z0-9]+/g, ' ');
  return ` ${words.trim()} `;
}

/** True when one of the phrases stands in a folded text, whole words only. */
export function hasPhrase(folded: string, phrases: readonly string[]): boolean {
  return phrases.some((phrase) => folded.includes(` ${phrase} `));
}
