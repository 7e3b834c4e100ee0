// From text to the terms under which it is found: the same way for notes and questions, in French,
// English and Spanish alike. Two words that meet by chance cost little; a note that is looked up in
// another way than it was filed is lost.

import { foldWords, withoutLigatures } from '#base/common/prose/letters.ts';
import { STOPWORDS } from './stop-words.ts';

/** All forms of "to decide" and "decision": what people decided, they ask for in many words. */
export const DECISION_TERM = 'decid';
const DECISION_FORM = /^(?:decid(?!ement)[a-z]*|decision(?:e?s)?)$/;
/** The French adverb: `stem` would make it a decision. */
const NO_DECISION = 'decidement';

export interface QueryTerm {
  term: string;
  /** The word of the question, as it was typed but for capitals. */
  word: string;
}

/** Lower case, without accents; everything else stays. */
export function foldText(text: string | null | undefined): string {
  return withoutLigatures(foldWords(text ?? '').replace(/[\u2018\u2019\u02bc]/g, "'"));
}

export function splitWords(text: string): string[] {
  return foldText(text).match(/[a-z0-9]+/g) ?? [];
}

/** The term of a folded word; undefined when it says nothing. */
export function processWord(word: string): string | undefined {
  if (word === '' || /^[a-z]$/.test(word) || STOPWORDS.has(word)) return undefined;
  if (DECISION_FORM.test(word)) return DECISION_TERM;
  return word === NO_DECISION ? word : stem(word);
}

/** Every term of a text, in its order, as often as it stands there. */
export function analyze(text: string): string[] {
  return splitWords(text).flatMap((word) => processWord(word) ?? []);
}

/** Each term once, with the first word that gave it. */
export function queryTerms(query: string | null | undefined, most: number): QueryTerm[] {
  const words = new Map<string, string>();
  for (const typed of (query ?? '').match(/[\p{L}\p{N}]+/gu) ?? []) {
    for (const term of analyze(typed)) {
      if (words.size < most && !words.has(term)) words.set(term, typed.toLowerCase());
    }
  }
  return Array.from(words, ([term, word]) => ({ term, word }));
}

/** Two names with the same key mean the same note, whichever folder or section they name. */
export function normalizeLinkTarget(target: string | null | undefined): string {
  const name = (target ?? '')
    .trim()
    .replace(/\\?\|.*/s, '')
    .replace(/#.*/s, '')
    .replace(/\.md$/i, '');
  return splitWords(name.slice(Math.max(name.lastIndexOf('/'), name.lastIndexOf('\\')) + 1)).join(
    ' ',
  );
}

/** What a folded word shares with its other forms. */
export function stem(word: string): string {
  if (word.length <= 3 || /^\d+$/.test(word)) return word;
  let rest = withoutPlural(word);
  if (rest.length > 3) rest = rest.replace(/y$/, 'i'); // strategy, stratégie
  rest = withoutEnding(rest);
  for (let cut = 0; cut < 2 && rest.length > 4 && rest.endsWith('e'); cut++) {
    rest = rest.slice(0, -1);
  }
  return rest;
}

function withoutPlural(word: string): string {
  const { length } = word;
  if (word.endsWith('ciones') && length > 7) return word.slice(0, -2);
  if (word.endsWith('ies') && length > 4) return `${word.slice(0, -3)}i`;
  if (word.endsWith('aux') && length > 4) return `${word.slice(0, -3)}al`;
  if (/[^su]s$/.test(word)) return word.slice(0, -1);
  return /[^ei]x$/.test(word) && length > 5 ? word.slice(0, -1) : word;
}

/** Endings, and how long a word must be at least to lose them. */
const ENDINGS = [
  ['ement', 8],
  ['mente', 8],
  ['ation', 8],
  ['ing', 6],
  ['ed', 5],
  ['er', 6],
] as const;

function withoutEnding(word: string): string {
  const found = ENDINGS.find(([ending, least]) => word.length >= least && word.endsWith(ending));
  return found ? word.slice(0, -found[0].length) : word;
}
