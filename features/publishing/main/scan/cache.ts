// What one build remembers of its texts: it looks at the same notes again and again.
//
// Words are kept as numbers. Ten thousand notes have millions of them, and they must fit into memory.

import { noteBlocks } from './blocks.ts';
import { type Candidate, findCandidates } from './candidates.ts';
import { type Reading, readMarkdown, readText } from './readings.ts';
import { words } from './text.ts';

/** Words by their numbers. 0 is no word: it parts blocks. */
export type WordNumbers = Uint32Array;

export interface Vocabulary {
  numbersOf(words: readonly string[]): WordNumbers;
  textOf(numbers: Iterable<number>): string;
}

/** Everything is remembered under the whole text that it was made from, so nothing is ever outdated. */
export interface ScanCache {
  readonly vocabulary: Vocabulary;
  wordsOf(source: string): WordNumbers;
  /** The blocks of a note, parted by 0. */
  blocksOf(source: string): WordNumbers;
  candidatesOf(source: string, path: string): readonly Candidate[];
  textReadings(text: string): readonly Reading[];
  markdownReadings(markdown: string): readonly Reading[];
  /** For those who make something else from a text. */
  remember<T>(make: (text: string) => T): (text: string) => T;
}

export function createScanCache(): ScanCache {
  const vocabulary = createVocabulary();
  const numbersOf = (text: string) => vocabulary.numbersOf(words(text));
  const candidates = remembered((source) =>
    remembered((path) => findCandidates(path, source, vocabulary)),
  );
  const made = new Map<unknown, (text: string) => unknown>();
  return {
    vocabulary,
    wordsOf: remembered(numbersOf),
    blocksOf: remembered((source) => joinBlocks(noteBlocks(source).map(numbersOf))),
    candidatesOf: (source, path) => candidates(source)(path),
    textReadings: remembered((text) => readText(text, vocabulary)),
    markdownReadings: remembered((markdown) => readMarkdown(markdown, vocabulary)),
    remember<T>(make: (text: string) => T) {
      if (!made.has(make)) made.set(make, remembered(make));
      return made.get(make) as (text: string) => T;
    },
  };
}

/** One after the other, with a 0 behind each. */
export function joinBlocks(blocks: readonly WordNumbers[]): WordNumbers {
  const joined = new Uint32Array(blocks.reduce((length, block) => length + block.length + 1, 0));
  let at = 0;
  for (const block of blocks) {
    joined.set(block, at);
    at += block.length + 1;
  }
  return joined;
}

function createVocabulary(): Vocabulary {
  const numbers = new Map<string, number>();
  const known = [''];
  return {
    numbersOf: (words) =>
      Uint32Array.from(words, (word) => {
        const number = numbers.get(word);
        if (number !== undefined) return number;
        numbers.set(word, known.length);
        return known.push(word) - 1;
      }),
    textOf: (numbers) => Array.from(numbers, (number) => known[number]).join(' '),
  };
}

function remembered<T>(make: (text: string) => T): (text: string) => T {
  const made = new Map<string, T>();
  return (text) => {
    let value = made.get(text);
    if (value === undefined) made.set(text, (value = make(text)));
    return value;
  };
}
