// The titles and paths by which a private note would be known, and where they stand in a text.

import { parseFrontmatter } from '#vault/common/header/properties.ts';
import { baseName, withoutMd } from '#vault/common/paths/entries.ts';
import { normalizePath } from '../core/paths.ts';
import { isDateInWords } from '../core/written-dates.ts';
import type { Reading } from './readings.ts';
import { plainCase, words } from './text.ts';
import type { Vocabulary, WordNumbers } from './vocabulary.ts';

export interface Candidate {
  /** As written. */
  text: string;
  rule: 'title' | 'path';
  words: WordNumbers;
  /** In lower case; for a title its words alone. */
  key: string;
}

export function findCandidates(path: string, source: string, vocabulary: Vocabulary): Candidate[] {
  const known = normalizePath(path);
  const header = parseFrontmatter(source, Infinity);
  const declared = header.find(({ key }) => key.toLowerCase() === 'title')?.values[0] ?? '';
  const otherNames = header
    .filter(({ key }) => /^alias(?:es)?$/i.test(key))
    .flatMap(({ values }) => values);
  const titles = new Map<string, Candidate>();
  for (const title of [declared, baseName(withoutMd(known)), ...otherNames]) {
    const key = words(title).join(' ');
    if (key === '' || isDateTitle(title) || titles.has(key)) continue;
    titles.set(key, createCandidate(title.trim(), 'title', key, vocabulary));
  }
  // In the vault itself a note's path is its title.
  const paths = known.includes('/') ? [known, withoutMd(known)] : [];
  return [
    ...titles.values(),
    ...paths.map((text) => createCandidate(text, 'path', plainCase(text), vocabulary)),
  ];
}

/** "2024-05-17" tells nothing, nor does "2024年5月17日", "17 mai 2024" or "42". */
export function isDateTitle(text: string): boolean {
  return /^\d{2,4}(?: \d{1,2}){0,2}$/.test(words(text).join(' ')) || isDateInWords(text.trim());
}

/** Tells which of the candidates stand in a text. */
export function createCandidateFinder(candidates: readonly Candidate[]) {
  // Each waits under its rarest word, so that a frequent one wakes few.
  const uses = new Map<number, number>();
  for (const { words } of candidates) {
    for (const word of words) uses.set(word, (uses.get(word) ?? 0) + 1);
  }
  const waiting = new Map<number, { candidate: Candidate; offset: number }[]>();
  const wordless = candidates.filter(({ words }) => words.length === 0);
  for (const candidate of candidates) {
    const counts = Array.from(candidate.words, (word) => uses.get(word)!);
    const offset = counts.indexOf(Math.min(...counts));
    const word = candidate.words[offset];
    if (word === undefined) continue;
    const entries = waiting.get(word);
    if (entries) entries.push({ candidate, offset });
    else waiting.set(word, [{ candidate, offset }]);
  }

  return ({ words, written, writtenWords, isAddress }: Reading): Set<Candidate> => {
    const met = new Set<Candidate>();
    const meet = (words: WordNumbers) =>
      words.forEach((word, at) => {
        for (const { candidate, offset } of waiting.get(word) ?? []) {
          if (standsAt(candidate.words, words, at - offset)) met.add(candidate);
        }
      });
    meet(words);
    const titles = [...met].filter(({ rule }) => rule === 'title');
    if (writtenWords) meet(writtenWords);
    const paths = [...wordless, ...met].filter(
      ({ rule, key }) =>
        rule === 'path' && (isAddress ? written.includes(key) : hasWholePath(written, key)),
    );
    return new Set([...titles, ...paths]);
  };
}

/** Whether the words stand in a text from `start` on. */
function standsAt(words: WordNumbers, text: WordNumbers, start: number): boolean {
  return start >= 0 && words.every((word, at) => text[start + at] === word);
}

/** Not as the end of a longer path or name. */
function hasWholePath(text: string, path: string): boolean {
  for (let at = text.indexOf(path); at !== -1; at = text.indexOf(path, at + 1)) {
    const before = text.slice(Math.max(0, at - 2), at);
    const after = text.slice(at + path.length, at + path.length + 2);
    if (!/[\p{L}\p{N}/\\._-]$/u.test(before) && !/^[\p{L}\p{N}]/u.test(after)) return true;
  }
  return false;
}

function createCandidate(
  text: string,
  rule: Candidate['rule'],
  key: string,
  vocabulary: Vocabulary,
): Candidate {
  return { text, rule, key, words: vocabulary.numbersOf(words(text)) };
}
