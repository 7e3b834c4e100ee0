// Texts as words are looked for in them: no capitals, no accents.

import { STOP_WORDS } from './words/stop-words.ts';

/** Without accents, in lower case; apostrophes and backquotes are blanks. */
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
