// The texts that this page holds. Those of its language come before its scripts; another language is
// read when somebody asks for it.

import type { Dictionary, Language } from '#contract/texts/languages.ts';

declare global {
  /** From the main process. */
  var orvaneTexts: Partial<Record<Language, Dictionary>> | undefined;
}

/** Undefined when no text has this key. */
export function findText(language: Language, key: string): string | undefined {
  globalThis.orvaneTexts ??= {};
  globalThis.orvaneTexts[language] ??= readDictionary(language);
  const texts = globalThis.orvaneTexts[language];
  return Object.hasOwn(texts, key) ? texts[key] : undefined;
}

/** The page waits, some milliseconds: once the language is changed, every text must be there. */
function readDictionary(language: Language): Dictionary {
  try {
    const request = new XMLHttpRequest();
    request.open('GET', `/texts/${language}.json`, false);
    request.send();
    return JSON.parse(request.responseText);
  } catch (error) {
    console.error(`[i18n] textes illisibles (${language}):`, error);
    return {}; // keys show in their place
  }
}
