// Files of page tests share one browser page after another: each begins with nothing remembered, and
// with the texts that the main process gives to a page.

import { dictionaryAsJson } from '#contract/texts/dictionary.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';

localStorage.clear();
sessionStorage.clear();

for (const language of LANGUAGES) {
  const texts = document.createElement('script');
  texts.type = 'application/json';
  texts.dataset.texts = language;
  texts.textContent = dictionaryAsJson(language);
  document.head.append(texts);
}
