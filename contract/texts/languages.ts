// The languages of the interface, and the shape of a list of its texts.

export const LANGUAGES = ['fr', 'en', 'es'] as const;

export type Language = (typeof LANGUAGES)[number];

export type Texts = Readonly<Record<string, Readonly<Record<Language, string>>>>;

/** Texts of one language by their keys. */
export type Dictionary = Readonly<Record<string, string>>;

export function isLanguage(value: unknown): value is Language {
  return (LANGUAGES as readonly unknown[]).includes(value);
}
