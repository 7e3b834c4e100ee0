// One text in one language, its places filled.

import type { Language, Texts } from './languages.ts';

/** What stands in for the `{{name}}` places of a text. */
export type TextValues = Readonly<Record<string, unknown>>;

/** For code that speaks before a page does, or without one: it names the texts that it needs. */
export function textIn<Area extends Texts>(
  language: Language,
  texts: Area,
  key: keyof Area & string,
  values: TextValues = {},
): string {
  return fillPlaces(wordsIn(language, texts[key]!), values);
}

export function wordsIn(language: Language, text: Texts[string]): string {
  return language === 'fr' ? holdSigns(text.fr) : text[language];
}

/** French sets a space before these signs, and none of them may begin a line. */
function holdSigns(french: string): string {
  return french.replace(/ (?=[:;!?»])|(?<=«) /g, '\u00a0');
}

/** Fills `{{name}}` where `name` has a value; other places stay as written. */
export function fillPlaces(text: string, values: TextValues): string {
  return text.replace(/\{\{(\w+)\}\}/g, (place, name: string) => {
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    return value === undefined ? place : String(value);
  });
}
