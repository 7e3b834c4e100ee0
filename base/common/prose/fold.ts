// Texts as words are looked for in them: no capitals, no accents.

import { escapePattern } from '../escape-pattern.ts';
import { foldWords } from './letters.ts';
import { FUNCTION_WORDS } from './words/function-words.ts';
import { STOP_WORDS } from './words/stop-words.ts';

/** Without accents, in lower case, with plain apostrophes: in this form cues are looked for. */
export function foldForMatch(text: string): string {
  return foldWords(text).replace(/[’‘´`]/g, "'");
}

/** True when a folded text holds one of the cues: a single word as a whole, several as they stand. */
export function includesCue(folded: string, cues: readonly string[]): boolean {
  let pattern = patterns.get(cues);
  if (pattern === undefined) {
    const alternatives = cues.map((cue) => {
      const text = escapePattern(cue);
      return cue.includes(' ') ? text : `\\b${text}\\b`;
    });
    pattern = new RegExp(alternatives.join('|'));
    patterns.set(cues, pattern);
  }
  return pattern.test(folded);
}

const patterns = new WeakMap<readonly string[], RegExp>();

/** The words of a folded text that say what it is about, each once. */
export function contentWords(folded: string): string[] {
  const words = folded.match(/[a-z0-9]{3,}/g) ?? [];
  return [...new Set(words)].filter((word) => !FUNCTION_WORDS.has(word));
}

/** As above, but apostrophes and backquotes are blanks. */
export function foldAccents(text: string): string {
  return text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/['’‘´`]/g, ' ');
}

/** What a text is about: its numbers, and the first five letters of its words. */
export function contentStems(text: string): Set<string> {
  const tokens = foldAccents(text).match(/[\p{L}\p{N}]+/gu) ?? [];
  return new Set(tokens.filter(isContentToken).map(stemOf));
}

export function countContentWords(text: string): number {
  const tokens = foldAccents(text).match(/[\p{L}\p{N}]+(?:-+[\p{L}\p{N}]+)*/gu) ?? [];
  return tokens.filter(isContentToken).length;
}

function isContentToken(token: string): boolean {
  return isNumber(token) || (token.length >= 3 && !STOP_WORDS.has(token));
}

function stemOf(token: string): string {
  return isNumber(token) ? token : token.slice(0, 5);
}

function isNumber(token: string): boolean {
  return /^\d+$/.test(token);
}
