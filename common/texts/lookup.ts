// The texts of the interface: each key once, its three languages side by side.

export const LANGUAGES = ['fr', 'en', 'es'] as const;

export type Language = (typeof LANGUAGES)[number];

export type Texts = Readonly<Record<string, Readonly<Record<Language, string>>>>;
