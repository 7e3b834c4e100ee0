// The last line of an answer, which points to a related note.

import { foldForMatch } from '#base/common/prose/fold.ts';
import type { Language } from '#contract/texts/languages.ts';

export const BRIDGE_LABELS: Readonly<Record<Language, string>> = {
  fr: 'Lié dans ton vault',
  en: 'Related in your vault',
  es: 'Relacionado en tu vault',
};

const FOLDED_LABELS = Object.values(BRIDGE_LABELS).map(foldForMatch);

export function isBridgeLine(line: string): boolean {
  const text = foldForMatch(line).replace(/^[\s>*_•-]+/, '');
  return FOLDED_LABELS.some((label) => text.startsWith(label));
}

/** Takes out the separators that removed links have left behind. */
export function tidyBridgeLine(line: string): string {
  const separator = String.raw`(?:[,;·•]|(?<![\p{L}\p{N}])(?:et|and|y)(?![\p{L}\p{N}]))`;
  return line
    .replace(new RegExp(`(:\\s*)(?:${separator}\\s*)+`, 'u'), '$1')
    .replace(new RegExp(`\\s*${separator}(?=\\s*(?:${separator}|$))`, 'gu'), '')
    .replace(/ {2,}/g, ' ')
    .trimEnd();
}
