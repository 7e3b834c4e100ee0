// The language of the desktop, as far as Orvane speaks it.

import type { Language } from '#contract/texts/languages.ts';

/** What holds until somebody chooses a language. */
export function systemLanguage(): Language {
  return consentLang(Intl.DateTimeFormat().resolvedOptions().locale);
}

/** The language of a locale such as `fr-CA`. */
export function consentLang(locale: string | undefined): Language {
  const code = locale?.toLowerCase().slice(0, 2);
  return code === 'fr' || code === 'es' ? code : 'en';
}
