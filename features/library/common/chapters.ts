// "What is chapter 7 about?": which notes of a book are meant by their numbers.

import { foldLetters } from '#base/common/prose/letters.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

/** "Chapters 3 and 7", in French, English and Spanish. */
const CHAPTERS =
  /\b(?:chapters?|chapitres?|capitulos?|ch\.) ?(\d{1,3}(?:(?:, ?|-| (?:and|et|y|&) )\d{1,3})*)\b/g;

export function chaptersNamed(question: string, paths: readonly string[]): string[] {
  const asked = chaptersIn(question);
  return paths.filter((path) => asked.includes(chapterOf(noteBaseName(path))));
}

/** "Part 2 - Chapter 3" is the third, and so is "03 Adam". */
function chapterOf(name: string): number {
  return chaptersIn(name)[0] ?? Number(/\d+/.exec(name)?.[0]);
}

/** Their numbers. */
export function chaptersIn(text: string): number[] {
  const named = Array.from(foldLetters(text).matchAll(CHAPTERS), ([, numbers]) => numbers!);
  return named.flatMap((numbers) => numbers.match(/\d+/g)!.map(Number));
}
