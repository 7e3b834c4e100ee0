// What a word keeps in its other forms, in scripts of which nobody here knows the endings.

/** An article that belongs to the word, in Arabic and Hebrew. */
const ARTICLE = /^(?:ال|ה)(?=.{3})/;
const LEAST = 4;
const SHARE = 0.6;

/** The part of a folded word by which its other forms can be found. */
export function rootOf(word: string): string {
  const bare = word.replace(ARTICLE, '');
  return bare.slice(0, Math.max(LEAST, Math.ceil(bare.length * SHARE)));
}
