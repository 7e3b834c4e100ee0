// Whether the words of a drawing stand in the text that it was drawn from.

import { withoutLigatures } from '#base/common/prose/letters.ts';
import { extractNumberTokens, normalizeNumberLiteral, sourceNumberForms } from './numbers.ts';
import { STOP_WORDS } from './stop-words.ts';

/** A source, read once for all labels. */
export interface SourceIndex {
  /** All words, with a blank at each end. */
  words: string;
  variants: ReadonlySet<string>;
  numbers: ReadonlySet<string>;
}

/** Of the words that say something, so many must stand in the source. */
const SHARE_OF_WORDS = 0.8;

export function buildSourceIndex(text: string): SourceIndex {
  const words = normalizeForMatch(text);
  return {
    words: ` ${words} `,
    variants: new Set(contentWords(words).flatMap(wordVariants)),
    numbers: sourceNumberForms(text),
  };
}

export function isLabelTraceable(text: string, source: SourceIndex): boolean {
  const words = normalizeForMatch(text);
  if (words === '') return true;
  const numbers = extractNumberTokens(text);
  const isWritten = (raw: string) => source.numbers.has(normalizeNumberLiteral(raw));
  if (!numbers.every(({ raw, bounds }) => isWritten(raw) || bounds?.every(isWritten))) return false;
  if (source.words.includes(` ${words} `)) return true;
  const content = contentWords(words);
  if (content.length === 0) return numbers.length > 0;
  const found = content.filter((word) =>
    wordVariants(word).some((one) => source.variants.has(one)),
  );
  return found.length >= SHARE_OF_WORDS * content.length;
}

function normalizeForMatch(text: string): string {
  const plain = text
    .normalize('NFKC')
    .replace(/[\u200b-\u200f\u202a-\u202e\u2060-\u2064\u2066-\u2069\ufeff]/g, '')
    .replace(/!?\[([^\]\n]{0,500})\]\([^)\n]{0,2000}\)/g, ' $1 ')
    .replace(/\[\[([^\]\n]{0,500})\]\]/g, ' $1 ')
    .replace(/<\/?[a-z][^>\n]{0,200}>/gi, ' ')
    .toLowerCase();
  return withoutLigatures(plain)
    .replace(/[øđł]/g, (letter) => ({ ø: 'o', đ: 'd', ł: 'l' })[letter]!)
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}

function contentWords(words: string): string[] {
  return words
    .split(' ')
    .filter((word) => word.length >= 3 && /\p{L}/u.test(word) && !STOP_WORDS.has(word));
}

/** In the singular, too, as far as its end tells. */
function wordVariants(word: string): string[] {
  const variants = [word];
  if (word.length >= 4 && /(?:[^s]s|x)$/.test(word)) variants.push(word.slice(0, -1));
  if (word.length >= 5 && word.endsWith('es')) variants.push(word.slice(0, -2));
  return variants;
}
