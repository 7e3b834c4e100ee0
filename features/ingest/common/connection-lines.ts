// The section of a note in which Orvane lists what the note has in common with others.

import { oneLine } from '#base/common/prose/cuts.ts';
import { markdownLines, readHeading } from '#base/common/prose/markdown-lines.ts';

export interface LinkSuggestion {
  /** Of the note that is linked to: its file name without the extension. */
  title: string;
  /** Why the two belong together. */
  reason?: string;
}

export const CONNECTIONS_HEADING = /connexions?|connections?|conexi[oó]n(?:es)?/i;

const GIVES_REASON = /^- \*\*\[\[[^\]]+\]\]\*\* — /;

/** What `formatConnectionLine` gives. */
export const CONNECTION_LINE = /^- (?:\[\[[^\]]+\]\]|\*\*\[\[[^\]]+\]\]\*\* — .*)\s*$/;

export function formatConnectionLine({ title, reason = '' }: LinkSuggestion): string {
  const why = oneLine(reason);
  return why === '' ? `- [[${title}]]` : `- **[[${title}]]** — ${why}`;
}

/** Where the lines begin and end that say something of another note. */
export function findConnectionReasons(text: string): { start: number; end: number }[] {
  if (!text.includes(']]** — ')) return [];
  let isInside = false;
  return [...markdownLines(text)].flatMap(({ text: line, start, end, isCode }) => {
    if (isCode) return [];
    if (readHeading(line)) isInside = CONNECTIONS_HEADING.test(line);
    return isInside && GIVES_REASON.test(line) ? [{ start, end }] : [];
  });
}
