// Stands in for `base/page/texts.ts` on a published site: the texts are a file of the site, read once
// before anything is said in its language.

import type { Dictionary, Language, Texts } from '#contract/texts/languages.ts';
import { wordsIn } from '#contract/texts/lookup.ts';
import { WEB_READER_TEXTS } from '#features/publishing/texts/web-reader.ts';

const loaded: Partial<Record<Language, Dictionary>> = {};

/** What the page says when nothing could be loaded comes with it. */
const own: Texts = WEB_READER_TEXTS;

export function addTexts(language: Language, texts: Dictionary): void {
  loaded[language] = texts;
}

/** Undefined when no text has this key. */
export function findText(language: Language, key: string): string | undefined {
  const texts = loaded[language];
  if (texts && Object.hasOwn(texts, key)) return texts[key];
  return Object.hasOwn(own, key) ? wordsIn(language, own[key]!) : undefined;
}
