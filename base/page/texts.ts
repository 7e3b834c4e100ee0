// The texts that this page holds. Those of its language come with the document; another language is
// read when somebody asks for it.

import type { Language } from '#contract/texts/languages.ts';

type Dictionary = Readonly<Record<string, string>>;

const dictionaries = new Map<Language, Dictionary>();

/** Undefined when no text has this key. */
export function findText(language: Language, key: string): string | undefined {
  let texts = dictionaries.get(language);
  if (!texts) {
    texts = readDictionary(language);
    dictionaries.set(language, texts);
  }
  return Object.hasOwn(texts, key) ? texts[key] : undefined;
}

function readDictionary(language: Language): Dictionary {
  try {
    const brought = document.querySelector(`script[data-texts="${language}"]`);
    return JSON.parse(brought?.textContent ?? readNow(`/texts/${language}.json`));
  } catch (error) {
    console.error(`[i18n] textes illisibles (${language}):`, error);
    return {}; // keys show in their place
  }
}

/** The page waits, some milliseconds: once the language is changed, every text must be there. */
function readNow(address: string): string {
  const request = new XMLHttpRequest();
  request.open('GET', address, false);
  request.send();
  return request.responseText;
}
