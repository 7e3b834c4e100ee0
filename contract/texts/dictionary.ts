// All texts of one language, as the build gives them to pages.

import * as areas from './areas.ts';
import type { Dictionary, Language, Texts } from './languages.ts';
import { wordsIn } from './lookup.ts';

export const TEXT_AREAS: readonly Texts[] = Object.values(areas);

export function dictionaryIn(language: Language): Dictionary {
  const texts = TEXT_AREAS.flatMap((area) => Object.entries(area));
  return Object.fromEntries(texts.map(([key, text]) => [key, wordsIn(language, text)]));
}
