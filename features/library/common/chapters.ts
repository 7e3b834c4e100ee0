// "What is chapter 7 about?": which notes of a book are meant by their numbers.

import { foldLetters } from '#base/common/prose/letters.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

/** "Chapters 3 and 7", in French, English and Spanish. */
const CHAPTERS =
  /\b(?:chapters?|chapitres?|capitulos?|ch\.) ?(\d{1,3}(?:(?:, ?|-| (?:and|et|y|&) )\d{1,3})*)\b/g;

export function chaptersNamed(question: string, paths: readonly string[]): string[] {
  const named = Array.from(foldLetters(question).matchAll(CHAPTERS), ([, numbers]) => numbers!);
  const asked = named.flatMap((numbers) => numbers.match(/\d+/g)!.map(Number));
  return paths.filter((path) => asked.includes(Number(/\d+/.exec(noteBaseName(path))?.[0])));
}
