// Finds the passages that a model quotes from a note, word for word but for typography.

import { cutText } from '#base/common/prose/cuts.ts';
import type { MarkdownHeading } from '#base/common/prose/markdown-lines.ts';
import type { TextRange } from '#base/common/prose/quotes.ts';
import { EDIT_LIMITS, EditRefusal } from './errors.ts';

/** The note as it is edited. All positions count in `text`. */
export interface EditedNote {
  text: string;
  /** `text` with plain blanks and quotation marks, unit by unit. */
  plain: string;
  bodyStart: number;
  headings: readonly MarkdownHeading[];
}

/** Each character gives exactly one: positions stay. */
export function normalizeTypography(text: string): string {
  return text
    .replace(/[\u00A0\u202F\u2007]/g, ' ')
    .replace(/[‘’ʼ]/g, "'")
    .replace(/[“”]/g, '"');
}

export function locateQuoted(note: EditedNote, quote: string, opIndex: number): TextRange {
  const { minAnchorChars, minLineChars } = EDIT_LIMITS;
  const least = isWholeLine(note, quote) ? minLineChars : minAnchorChars;
  if (quote.replace(/\s/g, '').length < least) {
    throw new EditRefusal('anchor_too_short', undefined, opIndex);
  }
  if (quote.length > EDIT_LIMITS.maxAnchorChars) {
    throw new EditRefusal('content_too_large', undefined, opIndex);
  }
  // Files that come from a Mac hold their accents apart.
  const forms = [quote, quote.normalize('NFD'), quote.normalize('NFC')];
  const written = forms.find((form) => quotedPlaces(note, form).length > 0) ?? quote;
  const found = quotedPlaces(note, written);
  const [start] = found;
  if (start === undefined) {
    throw new EditRefusal('anchor_not_found', nearestPassage(note, quote), opIndex);
  }
  if (found.length > 1) throw new EditRefusal('anchor_ambiguous', String(found.length), opIndex);
  if (start < note.bodyStart) throw new EditRefusal('frontmatter_protected', undefined, opIndex);
  return { start, end: start + written.length };
}

function isWholeLine({ plain }: EditedNote, quote: string): boolean {
  const line = normalizeTypography(quote).trim();
  return !line.includes('\n') && plain.split('\n').some((other) => other.trim() === line);
}

/** What occurs once as it is written may still be meant elsewhere, with other quotation marks. */
function quotedPlaces({ text, plain }: EditedNote, quote: string): number[] {
  const exact = occurrences(text, quote);
  return exact.length > 1 ? exact : occurrences(plain, normalizeTypography(quote));
}

function occurrences(text: string, wanted: string): number[] {
  const found: number[] = [];
  for (let at = text.indexOf(wanted); at !== -1; at = text.indexOf(wanted, at + 1)) {
    if (found.push(at) === EDIT_LIMITS.maxCountedOccurrences) break;
  }
  return found;
}

/** What the model may have meant: from the line that begins alike, else shares a long word. */
function nearestPassage({ text, plain }: EditedNote, quote: string): string | undefined {
  const wanted = lowerCase(normalizeTypography(quote.trim()));
  const beginnings = [48, 24].filter((length) => wanted.length >= length);
  const pieces = [...beginnings, 12].map((length) => wanted.slice(0, length));
  const words = wanted.split(/\s+/).filter((word) => word.length >= 6);
  const searched = lowerCase(plain);
  for (const piece of [...pieces, ...words]) {
    const at = searched.indexOf(piece);
    if (at === -1) continue;
    const passage = text.slice(text.lastIndexOf('\n', at - 1) + 1);
    return cutText(passage, EDIT_LIMITS.nearestChars)
      .split(/\n[ \t]*\n/)[0]!
      .trimEnd();
  }
  return undefined;
}

/** Keeps every position: "İ" alone would become two units. */
function lowerCase(text: string): string {
  return text.replaceAll('İ', 'I').toLowerCase();
}
