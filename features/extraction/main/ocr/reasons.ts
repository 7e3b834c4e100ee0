// The reader names its reasons in French, in a process of its own: here they find the user's language.

import type { Language } from '#contract/texts/languages.ts';
import { textIn } from '#contract/texts/lookup.ts';
import { OCR_REASONS } from '../../texts/ocr.ts';

type Reason = keyof typeof OCR_REASONS;

/** Words that nobody chose for people, such as those of a library, are told as a plain failure. */
export function reasonIn(language: Language, said: string): string {
  for (const key of Object.keys(OCR_REASONS) as Reason[]) {
    const found = patternOf(OCR_REASONS[key].fr).exec(said);
    if (found) return textIn(language, OCR_REASONS, key, found.groups);
  }
  return textIn(language, OCR_REASONS, 'ocr.reason.failed');
}

function patternOf(text: string): RegExp {
  const escaped = text.replace(/[.()]/g, '\\$&');
  return new RegExp(`^${escaped.replace(/\{\{(\w+)\}\}/g, '(?<$1>\\d+)')}$`);
}
