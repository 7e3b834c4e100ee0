// Finds what somebody quotes in the text it comes from, although markup, quotation marks, dashes,
// spaces or capitals differ.

import { isWhiteSpace } from './white-space.ts';

export interface TextRange {
  start: number;
  end: number;
}

export interface LocatedText extends TextRange {
  text: string;
}

/** A text, and the form in which quotations are compared with it. */
export interface QuotableText {
  /** Composed (NFC): all positions count in this one. */
  readonly text: string;
  readonly form: string;
  /** For each unit of the form, the position from which it comes. */
  readonly origins: readonly number[];
}

const DROPPED = '*_[]#>~`"\'‘’‚‛′“”„«»‹›\u200B\u200C\u200D\u200E\u200F\u2060\uFEFF\u00AD';
const WRITTEN = new Map([
  ...[...DROPPED].map((character) => [character, ''] as const),
  ...[...'‐‑‒–—−'].map((dash) => [dash, '-'] as const),
  ['…', '...'],
]);

/** Whoever looks for several quotations in one text reads it once. */
export function quotableText(source: string): QuotableText {
  const text = source.normalize('NFC');
  const origins: number[] = [];
  let form = '';
  let blankAt = -1;
  for (let at = 0; at < text.length; at++) {
    const character = text[at]!;
    const written = WRITTEN.get(character) ?? character.toLowerCase();
    if (written === '') continue;
    if (isWhiteSpace(text.charCodeAt(at))) {
      if (blankAt === -1) blankAt = at;
      continue;
    }
    if (blankAt !== -1 && form !== '') {
      form += ' ';
      origins.push(blankAt);
    }
    blankAt = -1;
    form += written;
    for (let unit = 0; unit < written.length; unit++) origins.push(at);
  }
  return { text, form, origins };
}

/** The form of a quotation: punctuation at its ends does not count. */
export function normalizeQuoteText(quote: string): string {
  return quotableText(quote)
    .form.replace(/^[\s.,;:!?-]+/, '')
    .replace(/(?<![\s.,;:!?-])[\s.,;:!?-]+$/, '');
}

/** Where a passage stands, word for word; null when it does not, or its form is shorter than `least`. */
export function locatePassage(
  source: string | QuotableText,
  passage: string,
  least: number,
): LocatedText | null {
  const wanted = normalizeQuoteText(passage);
  if (wanted === '' || wanted.length < least) return null;
  const { text, form, origins } = typeof source === 'string' ? quotableText(source) : source;
  const at = form.indexOf(wanted);
  if (at === -1) return null;
  const start = origins[at]!;
  const end = origins[at + wanted.length - 1]! + 1;
  return { start, end, text: text.slice(start, end) };
}

export function rangesOverlap(a: TextRange, b: TextRange): boolean {
  return a.start < b.end && b.start < a.end;
}
