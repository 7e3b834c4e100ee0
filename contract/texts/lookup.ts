// The texts of the interface: each key once, its three languages side by side.

import { TEXT_AREAS } from './areas.ts';
import type { Language, Texts } from './languages.ts';

/** What stands in for the `{{name}}` places of a text. */
export type TextValues = Readonly<Record<string, unknown>>;

const TEXTS = new Map(TEXT_AREAS.flatMap(Object.entries<Texts[string]>));

/** The text behind `key`, or the key itself, so that a gap shows. An unknown language is French. */
export function textIn(language: Language, key: string, values: TextValues = {}): string {
  const text = TEXTS.get(key);
  if (!text) return key;
  const words = language === 'en' || language === 'es' ? text[language] : holdSigns(text.fr);
  return fillPlaces(words, values);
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
