// What one build remembers of its texts: it looks at the same notes again and again.

import { noteBlocks } from './blocks.ts';
import { type Candidate, findCandidates } from './candidates.ts';
import { type Reading, readMarkdown, readText } from './readings.ts';
import { words, wordsAndAddresses } from './text.ts';
import { createVocabulary, joinBlocks, type Vocabulary, type WordNumbers } from './vocabulary.ts';

/** Everything is remembered under the whole text that it was made from, so nothing is ever outdated. */
export interface ScanCache {
  readonly vocabulary: Vocabulary;
  wordsOf(source: string): WordNumbers;
  /** The blocks of a note, parted by 0, with each web address as one word. */
  blocksOf(source: string): WordNumbers;
  candidatesOf(source: string, path: string): readonly Candidate[];
  textReadings(text: string): readonly Reading[];
  markdownReadings(markdown: string): readonly Reading[];
  /** For those who make something else from a text. */
  remember<T>(make: (text: string) => T): (text: string) => T;
}

export function createScanCache(): ScanCache {
  const vocabulary = createVocabulary();
  const candidates = remembered((source) =>
    remembered((path) => findCandidates(path, source, vocabulary)),
  );
  const made = new Map<unknown, (text: string) => unknown>();
  return {
    vocabulary,
    wordsOf: remembered((text) => vocabulary.numbersOf(words(text))),
    blocksOf: remembered((source) =>
      joinBlocks(noteBlocks(source).map((text) => vocabulary.numbersOf(wordsAndAddresses(text)))),
    ),
    candidatesOf: (source, path) => candidates(source)(path),
    textReadings: remembered((text) => readText(text, vocabulary)),
    markdownReadings: remembered((markdown) => readMarkdown(markdown, vocabulary)),
    remember<T>(make: (text: string) => T) {
      if (!made.has(make)) made.set(make, remembered(make));
      return made.get(make) as (text: string) => T;
    },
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
