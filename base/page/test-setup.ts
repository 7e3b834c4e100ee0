// Files of page tests share one browser page after another: each begins with nothing remembered, and
// with all texts.

import { dictionaryIn } from '#contract/texts/dictionary.ts';

localStorage.clear();
sessionStorage.clear();
globalThis.orvaneTexts = { fr: dictionaryIn('fr'), en: dictionaryIn('en'), es: dictionaryIn('es') };
