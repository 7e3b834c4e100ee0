// Notes by what one begins to write of their names.

import { foldLetters } from '#base/common/prose/letters.ts';
import { basenameTitle } from './header/title.ts';

/** Those with a word that begins so; names that begin so come first, then the shorter ones. */
export function notesNamedLike(text: string, paths: readonly string[]): string[] {
  const wanted = wordsOf(text);
  if (wanted === ' ') return [];
  return paths
    .map((path) => {
      const name = wordsOf(basenameTitle(path));
      return { path, at: name.indexOf(wanted), length: name.length };
    })
    .filter(({ at }) => at >= 0)
    .sort((a, b) => Math.sign(a.at) - Math.sign(b.at) || a.length - b.length)
    .map(({ path }) => path);
}

/** In plain letters, with one blank before each word. */
function wordsOf(text: string): string {
  return ` ${foldLetters(text)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()}`;
}
