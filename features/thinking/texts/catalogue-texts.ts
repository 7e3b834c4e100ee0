// Texts of a catalogue whose French stands in the catalogue itself: each language gives the same fields.

import { LANGUAGES, type Language, type Texts } from '#contract/texts/languages.ts';

/** A list has a key for each of its items: `when0`, `when1`. */
export type Words = Readonly<Record<string, string | readonly string[]>>;

export function wordTexts(
  prefix: string,
  words: Readonly<Record<Language, Words>>,
): [key: string, text: Texts[string]][] {
  const [first, ...others] = LANGUAGES.map((language) => flatten(words[language]));
  if (others.some((other) => other.size !== first?.size)) {
    throw new Error(`${prefix}: a language says more than another`);
  }
  return Array.from(first ?? [], ([field, fr]) => {
    const [en, es] = others.map((other) => other.get(field));
    if (en === undefined || es === undefined) throw new Error(`${prefix}.${field}: not translated`);
    return [`${prefix}.${field}`, { fr, en, es }];
  });
}

function flatten(words: Words): Map<string, string> {
  return new Map(
    Object.entries(words).flatMap(([field, value]): [string, string][] =>
      typeof value === 'string'
        ? [[field, value]]
        : value.map((item, at) => [`${field}${at}`, item]),
    ),
  );
}
