// Numbers for words: lists of numbers take a tenth of the memory.

export interface Vocabulary {
  readonly size: number;
  /** Undefined for a word that never came. */
  find(word: string): number | undefined;
  /** A new word gets the next number, from 0. */
  numberOf(word: string): number;
  /** By their numbers. */
  readonly words: readonly string[];
}

export function createVocabulary(known: readonly string[] = []): Vocabulary {
  const words = [...known];
  const numbers = new Map(words.map((word, number) => [word, number]));
  return {
    words,
    get size() {
      return words.length;
    },
    find: (word) => numbers.get(word),
    numberOf(word) {
      const number = numbers.get(word);
      if (number !== undefined) return number;
      const own = detached(word);
      numbers.set(own, words.length);
      return words.push(own) - 1;
    },
  };
}

/** A word cut out of a note would keep the whole note in memory. */
export function detached(word: string): string {
  const encoding = /[^\0-\xff]/.test(word) ? 'utf16le' : 'latin1';
  return Buffer.from(word, encoding).toString(encoding);
}
