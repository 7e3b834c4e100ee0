// In which language a model writes, and how it is told.

import { isLanguage, type Language } from '#contract/texts/languages.ts';

const DIRECTIVES: Readonly<Record<Language, string>> = {
  fr: 'Réponds STRICTEMENT en français.',
  en: 'Respond STRICTLY in English.',
  es: 'Responde ESTRICTAMENTE en español.',
};
const ENGLISH_DIRECTIVES: Readonly<Record<Language, string>> = {
  fr: 'Respond STRICTLY in French.',
  en: 'Respond STRICTLY in English.',
  es: 'Respond STRICTLY in Spanish.',
};

/** Tells a model in which language to write; French for any other. */
export function outputLanguageDirective(language: Language): string {
  return DIRECTIVES[language] ?? DIRECTIVES.fr;
}

export function outputLanguageDirectiveEn(language: Language): string {
  return ENGLISH_DIRECTIVES[language] ?? ENGLISH_DIRECTIVES.fr;
}

/** The directive for prompts whose material may be in another language. */
export function outputLanguageBlock(language: Language): string {
  return `LANGUE DE SORTIE — ${outputLanguageDirective(language)} Le titre et tout le texte produit sont dans cette langue, même si le matériau fourni ou les consignes ci-dessus sont dans une autre langue ; seules les citations recopiées mot pour mot gardent leur langue d'origine.`;
}

const REPLY_LANGUAGE_SETTINGS = ['auto', 'fr', 'en', 'es'] as const;

export type ReplyLanguageSetting = (typeof REPLY_LANGUAGE_SETTINGS)[number];

export function readKivoReplyLanguage(
  settings: { general?: { kivoReplyLanguage?: unknown } } | null | undefined,
): ReplyLanguageSetting {
  const setting = settings?.general?.kivoReplyLanguage;
  return REPLY_LANGUAGE_SETTINGS.find((known) => known === setting) ?? 'auto';
}

/** The language set, else that of the message as `detect` finds it, else the fallback. */
export function resolveReplyLanguage(
  setting: ReplyLanguageSetting,
  message: string,
  fallback: Language,
  detect: (message: string) => Language | null,
): { lang: Language; source: 'setting' | 'message' | 'fallback' } {
  if (isLanguage(setting)) return { lang: setting, source: 'setting' };
  const detected = detect(message);
  return detected ? { lang: detected, source: 'message' } : { lang: fallback, source: 'fallback' };
}
