// What people type to find a note again, as they remember it: in another number, cut short, with a slip
// of the hand, in any script, or digits alone. The plain search knows whole words of plain letters only.

import { rootOf } from '#base/common/prose/roots.ts';
import { partWords } from '#base/common/prose/unparted.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { STOPWORDS } from '../stop-words.ts';
import { foldText, stem } from '../text.ts';
import { typedDates } from './typed-dates.ts';

/** Before words that the plain search does not know, so that none of its questions meets them. */
const OTHER = ' ';
const SHORT_NUMBERS = /\b\d{1,2}\b/g;
/** As in "C++". They are looked for by their signs, which are rare. */
const SIGNS = /(?<=\b([a-z][a-z0-9]*))(?:#|\+\+?)(?![a-z0-9#+])/g;
const WORDS = /[\p{L}\p{M}\p{N}\p{Extended_Pictographic}\p{Regional_Indicator}]+/gu;
const BEYOND_PLAIN = /[^\0-\x7f]/;
/** As above, but for the punctuation that most texts have. */
const LETTER_BEYOND_PLAIN = /[^\0-\xbf\u2000-\u206f]/;

/** The words of a folded text that the plain search leaves out. */
export function otherWords(folded: string): string[] {
  const words: string[] = folded.match(SHORT_NUMBERS) ?? [];
  for (const [signs, word = ''] of folded.matchAll(SIGNS)) words.push(word + signs);
  if (LETTER_BEYOND_PLAIN.test(folded)) {
    for (const word of folded.match(WORDS) ?? []) {
      if (BEYOND_PLAIN.test(word)) words.push(foldText(word));
    }
  }
  return words.map((word) => OTHER + word);
}

const LEAST_LENGTH = 3;
const MOST_WORDS = 24;

/** One way to read what was typed. */
export interface Reading {
  /** A note that is meant holds all of them. */
  words: readonly string[];
  /** Whether they stand in its path or its text as they were meant. */
  isMeantIn(text: string): boolean;
  /** More was typed, or other notes say it better. */
  isPart?: boolean;
}

/** The likeliest first. */
export function readTyped(text: string): Reading[] {
  const folded = foldText(text);
  const digits = typedNumber(text);
  const isMeantIn = (text: string) => !digits || joinDigits(text).includes(digits.joined);
  const dates = typedDates(text).map(({ date, rest }) => ({
    words: date.split('-').filter((part) => part !== ''),
    others: tellingWords(rest),
    isMonth: /^\d{4}-\d\d$/.test(date),
    isMeantIn: (text: string) => text.includes(date),
  }));
  return [
    ...dates
      .filter(({ others, isMonth }) => !isMonth || others.length > 0)
      .map(({ words, others, isMeantIn }) => ({ words: [...words, ...others], isMeantIn })),
    ...readCode(folded.trim()),
    { words: typedWords(folded), isMeantIn },
    ...(digits ? groupings(digits) : []).map((words) => ({
      words: [...new Set(words)],
      isMeantIn,
    })),
    ...dates
      .filter(({ others, isMonth }) => isMonth || others.length > 0)
      .map(({ words, isMeantIn }) => ({ words, isMeantIn, isPart: true })),
  ].filter(({ words }) => words.length > 0);
}

/** Those that tell something, if any does. */
export function typedWords(text: string): readonly string[] {
  const telling = tellingWords(text);
  return telling.length > 0 ? telling : allWords(text);
}

/** "я", "く": stands in the words of nearly every note. Others may tell, such as "σ" or "茶". */
const SMALLEST_WORD = /^[\p{Script=Cyrillic}\p{Script=Hiragana}]$/u;

/** What the words of a question share with their other forms, also where no blanks stand between them. */
export function typedRoots(text: string): string[] {
  const roots = typedWords(partWords(text))
    .filter((word) => !SMALLEST_WORD.test(word))
    .map((word) => (LETTER_BEYOND_PLAIN.test(word) ? rootOf(word) : word));
  return [...new Set(roots)];
}

function tellingWords(text: string): string[] {
  return allWords(text).filter((word) => !STOPWORDS.has(word));
}

function allWords(text: string): string[] {
  const folded = foldText(text);
  const plain = (folded.match(/[a-z0-9]+/g) ?? []).filter(({ length }) => length >= LEAST_LENGTH);
  const others = otherWords(folded).map((word) => word.slice(OTHER.length));
  return [...new Set([...plain, ...others])].slice(0, MOST_WORDS);
}

/** The words of a note's path, which the plain search counts in its own way. */
export function pathWords(path: string): string[] {
  const words = foldText(withoutMd(path)).match(WORDS) ?? [];
  return [...new Set(words)].map((word) => OTHER + word);
}

/** A comma stands alone in a number, and with a space between two. */
const BETWEEN_DIGITS = /(?<=\d)(?:,|[\s.\-/()]+)(?=\d)/g;
const MONEY = /^[€$£]\s*|\s*(?:[€$£]|euros?)$/gi;
const CENTS = /[.,]\d{1,2}$/;

/** What is longer was pasted by mistake. */
const LONGEST_CODE = 64;

interface TypedNumber {
  joined: string;
  /** Without its cents. */
  whole: string;
}

/** The digits of a telephone number, a date, a sum or an account, however they are grouped. */
function typedNumber(text: string): TypedNumber | undefined {
  const typed = text.trim().replace(MONEY, '');
  const joined = joinDigits(typed);
  if (joined.length > LONGEST_CODE || !/^\d{4,}$/.test(joined)) return undefined;
  return { joined, whole: joinDigits(typed.replace(CENTS, '')) };
}

function joinDigits(text: string): string {
  return text.replace(BETWEEN_DIGITS, '');
}

/** How the digits may stand in a note. */
function groupings({ joined, whole }: TypedNumber): string[][] {
  const inOneGo = whole === joined ? [[joined]] : [[joined], [whole]];
  return [...inOneGo, inPairs(joined), inThousands(whole), inFours(joined)];
}

/** As telephone numbers are written. */
function inPairs(digits: string): string[] {
  return digits.length < 6 ? [] : (digits.match(/^\d(?=(?:\d\d)+$)|\d\d/g) ?? []);
}

/** As sums are. */
function inThousands(digits: string): string[] {
  return digits.match(/^\d{1,2}(?=(?:\d{3})+$)|\d{3}/g) ?? [];
}

/** As accounts and cards are. */
function inFours(code: string): string[] {
  return code.length < 12 ? [] : (code.match(/.{4}/g) ?? []);
}

const CODE = /^(?=.*[a-z])(?=.*\d)(?!.*[a-z]{5})[a-z0-9]+(?:[\s.\-/][a-z0-9]+)*$/;
const BETWEEN_PARTS = String.raw`[\s.\-/]*`;

/** Number plates, flights, accounts: letters and digits, whatever stands between them. */
function readCode(typed: string): Reading[] {
  if (typed.length > LONGEST_CODE || !CODE.test(typed)) return [];
  const joined = typed.replace(/[^a-z0-9]/g, '');
  const meant = new RegExp([...joined].join(BETWEEN_PARTS), 'i');
  const parts = joined === typed ? (joined.match(/\d{3,}|[a-z]{3,}/g) ?? []) : [];
  return [[joined], parts, inFours(joined)].map((words) => ({
    words,
    isMeantIn: (text) => meant.test(text),
  }));
}

const WHOLE = 1;
/** From here on, the same word is meant, if only in another number. */
export const OTHER_FORM = 0.9;
const BEGINNING = 0.5;
const INSIDE = 0.2;
const SLIP = 0.3;
const AKIN_BEGINNING = 6;

/** Which of the words known are meant by a typed one, by their numbers, and how surely. */
export function wordsLike(typed: string, known: readonly string[]): Map<number, number> {
  const found = new Map<number, number>();
  const root = stem(typed);
  for (let number = 0; number < known.length; number++) {
    const word = known[number]!;
    const at = word.indexOf(typed);
    const likeness = at === -1 ? formOf(word, typed, root) : partOf(word, typed, root, at);
    if (likeness > 0) found.set(number, likeness);
  }
  if (found.size > 0 || typed.length < 5 || /\d/.test(typed)) return found;
  const slips = typed.length < 10 ? 1 : 2;
  for (let number = 0; number < known.length; number++) {
    const word = known[number]!.slice(startOf(known[number]!));
    if (isNear(typed, word, slips) || isAkin(typed, word)) found.set(number, SLIP);
  }
  return found;
}

/** What holds the typed word, at a place. */
function partOf(word: string, typed: string, root: string, at: number): number {
  const start = startOf(word);
  if (at === start && word.length === start + typed.length) return WHOLE;
  if (/^(?:\d{1,2}|[a-z]{1,2})$/.test(typed)) return 0;
  if (at === start) return stem(word.slice(start)) === root ? OTHER_FORM : BEGINNING;
  return typed.length > LEAST_LENGTH || BEYOND_PLAIN.test(typed) ? INSIDE : 0;
}

function formOf(word: string, typed: string, root: string): number {
  const start = startOf(word);
  const beginning = typed.slice(0, LEAST_LENGTH);
  const isClose = typed.length > LEAST_LENGTH && word.startsWith(beginning, start);
  return isClose && stem(word.slice(start)) === root ? OTHER_FORM : 0;
}

function startOf(word: string): number {
  return word.startsWith(OTHER) ? OTHER.length : 0;
}

/** Words of one family have two thirds in common: "allergie" and "allergique", allergy and allergic. */
function isAkin(typed: string, word: string): boolean {
  const least = Math.max(AKIN_BEGINNING, (Math.max(typed.length, word.length) * 2) / 3);
  if (Math.min(typed.length, word.length) < least) return false;
  let same = 0;
  while (same < typed.length && typed[same] === word[same]) same++;
  return same >= least;
}

/** With so many letters wrong, missing, too many or in the wrong order at most. People begin right. */
function isNear(typed: string, word: string, most: number): boolean {
  if (typed[0] !== word[0] || Math.abs(typed.length - word.length) > most) return false;
  let beforeLast: number[] = [];
  let last = Array.from({ length: word.length + 1 }, (_, at) => at);
  for (let a = 1; a <= typed.length; a++) {
    const row = [a];
    for (let b = 1; b <= word.length; b++) {
      const wrong = last[b - 1]! + (typed[a - 1] === word[b - 1] ? 0 : 1);
      const isSwapped = typed[a - 1] === word[b - 2] && typed[a - 2] === word[b - 1];
      const swapped = a > 1 && b > 1 && isSwapped ? beforeLast[b - 2]! + 1 : wrong;
      row.push(Math.min(wrong, swapped, last[b]! + 1, row[b - 1]! + 1));
    }
    if (Math.min(...row) > most) return false;
    [beforeLast, last] = [last, row];
  }
  return last[word.length]! <= most;
}
