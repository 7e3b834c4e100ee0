// What changed between two texts, and the line endings that a note keeps.

/** Replaces what stands between two offsets. */
export interface TextChange {
  from: number;
  to: number;
  insert: string;
}

/** The smallest single replacement that turns one text into the other; null for equal texts. */
export function minimalTextChange(before: string, after: string): TextChange | null {
  if (before === after) return null;
  const shorter = Math.min(before.length, after.length);
  let from = 0;
  while (from < shorter && before.charCodeAt(from) === after.charCodeAt(from)) from++;
  let to = before.length;
  let end = after.length;
  while (to > from && end > from && before.charCodeAt(to - 1) === after.charCodeAt(end - 1)) {
    to--;
    end--;
  }
  return { from, to, insert: after.slice(from, end) };
}

export type LineEnding = '\n' | '\r\n';

/** That of every line; a text with both kinds counts as one of line feeds. */
export function detectLineEnding(text: string): LineEnding {
  return text.includes('\r\n') && !/(?:^|[^\r])\n/.test(text) ? '\r\n' : '\n';
}

export function applyLineEnding(text: string, ending: LineEnding): string {
  return ending === '\n' ? text : text.replace(/\r?\n/g, ending);
}

/** The text as editors hold it. */
export function normalizeLineEndings(text: string): string {
  return text.includes('\r') ? text.replace(/\r\n?/g, '\n') : text;
}
