// Whether somebody speaks of themself, in their own words.

import type { Language } from '#contract/texts/languages.ts';
import { maskQuotedSpans } from './masking.ts';

const WORDS: Readonly<Record<Language, RegExp>> = {
  fr: /(?<!\p{L})(?:(?:je|mon|ma|mes)(?![\p{L}-])|j')/u,
  // "World War I" is nobody.
  en: /(?<!\p{L})(?:my|mine)(?![\p{L}-])|(?<!\p{Lu}[\p{L}]* )(?<!\p{L})I(?![\p{L}.'-])/u,
  es: /(?<!\p{L})(?:yo|mis?|mi[oa])(?![\p{L}-])/u,
};

export function isFirstPerson(text: string, lang: Language): boolean {
  const plain = maskQuotedSpans(text)
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[’‘´`]/g, "'")
    .replace(/(?<=^\s*|[.!?]\s+)\p{Lu}(?=[\p{Ll}'])/gu, (letter) => letter.toLowerCase());
  return WORDS[lang].test(plain);
}
