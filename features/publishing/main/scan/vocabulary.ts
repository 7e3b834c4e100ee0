// Words as numbers: ten thousand notes have millions of them, and they must fit into memory.

/** Words by their numbers. 0 is no word: it parts blocks. */
export type WordNumbers = Uint32Array;

export interface Vocabulary {
  numbersOf(words: readonly string[]): WordNumbers;
  textOf(numbers: Iterable<number>): string;
}

export function createVocabulary(): Vocabulary {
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
