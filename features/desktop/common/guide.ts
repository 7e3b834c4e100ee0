// The guide has a part for each language, set apart by two empty lines.

import { LANGUAGES, type Language } from '#contract/texts/languages.ts';

/** With the reader's own part first. */
export function guideFor(language: Language, guide: string): string {
  const [title, ...parts] = guide.split('\n\n\n');
  const own = parts[LANGUAGES.indexOf(language)];
  return own ? [title, own, ...parts.filter((part) => part !== own)].join('\n\n\n') : guide;
}
