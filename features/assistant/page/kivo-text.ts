// What Kivo says in a conversation, and what a model is told: it ends in notes and prompts, where the
// spaces that hold French signs on their line would only be in the way.

import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';

export function kivoText(
  language: Language,
  key: string,
  values?: Record<string, string | number>,
): string {
  return withPlainSpaces(translateIn(language, key, values));
}

export function withPlainSpaces(text: string): string {
  return text.replaceAll('\u00a0', ' ');
}
