// The sentence by which a site introduces itself.

import type { Language } from '#contract/texts/languages.ts';

const DESCRIPTIONS: Readonly<Record<Language, Record<'one' | 'many', string>>> = {
  fr: { one: 'note publiée depuis', many: 'notes publiées depuis' },
  en: { one: 'note published from', many: 'notes published from' },
  es: { one: 'nota publicada desde', many: 'notas publicadas desde' },
};

export function siteDescription(
  language: Language,
  notes: number,
  title: string,
  folder: string,
): string {
  const published = DESCRIPTIONS[language][notes > 1 ? 'many' : 'one'];
  return `${notes} ${published} ${title}${folder && ` (${folder})`}.`;
}
