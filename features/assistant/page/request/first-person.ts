// Whether somebody speaks of themself, in their own words.

import { withoutAccents } from '#base/common/prose/letters.ts';
import type { Language } from '#contract/texts/languages.ts';
import { maskQuotedSpans } from './masking.ts';

const WORDS: Readonly<Record<Language, RegExp>> = {
  fr: /(?<!\p{L})(?:(?:je|mon|ma|mes)(?![\p{L}-])|j')/u,
  // "World War I" is nobody.
  en: /(?<!\p{L})(?:my|mine)(?![\p{L}-])|(?<!\p{Lu}[\p{L}]* )(?<!\p{L})I(?![\p{L}.'-])/u,
  es: /(?<!\p{L})(?:yo|mis?|mi[oa])(?![\p{L}-])/u,
};

/** Spanish needs no "yo": "¿Dónde dejé las llaves?" */
const SPANISH_VERB = new RegExp(
  `(?<!\\p{L})(?:${[
    'he|hice|fui|tuve|estuve|puse|pude|dije|traje|quise|vine|supe|hago|tengo|voy|soy|estoy|debo|puedo',
    '(?!(?:(?:por)?qué|café|té|sé|bebé|comité|josé|aquí|allí|ahí|así|mí|sí)(?!\\p{L}))\\p{L}{2,}[éí]',
  ].join('|')})(?!\\p{L})`,
  'iu',
);

export function isFirstPerson(text: string, lang: Language): boolean {
  const own = maskQuotedSpans(text);
  if (lang === 'es' && SPANISH_VERB.test(own.normalize('NFC'))) return true;
  const plain = withoutAccents(own)
    .replace(/[’‘´`]/g, "'")
    .replace(/(?<=^\s*|[.!?]\s+)\p{Lu}(?=[\p{Ll}'])/gu, (letter) => letter.toLowerCase());
  return WORDS[lang].test(plain);
}
