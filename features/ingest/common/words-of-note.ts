// What people wrote in a note, without what Orvane changes in it by itself: the one answer to whether
// somebody changed a note.

import { markdownLines, readHeading } from '#base/common/prose/markdown-lines.ts';
import { withoutKeys } from '#vault/common/header/properties.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import { CONNECTIONS_HEADING } from './connection-lines.ts';

/** What the library and accepted links keep in a header. */
const OWN_KEYS = ['connects_to', 'bio', 'bio_checked', 'key_ideas', 'key_ideas_checked'];

/** True when nobody but Orvane changed anything between the two. */
export function hasSameWords(before: string, after: string): boolean {
  return wordsOf(before) === wordsOf(after);
}

/** Only for comparing: links say nothing of where they lead, and white space does not count. */
export function wordsOf(text: string): string {
  return withoutConnections(withoutKeys(withoutStamp(text), OWN_KEYS))
    .replace(/\[\[[^\]]*\]\]/g, '[[]]')
    .replace(/^---\r?\n---\r?\n/, '')
    .replace(/\s+/g, ' ')
    .trim();
}

/** A section of its own at the end, below a rule. */
function withoutConnections(text: string): string {
  let isInside = false;
  const kept = [...markdownLines(text)].filter(({ text: line, isCode }) => {
    if (!isCode && readHeading(line)) isInside = CONNECTIONS_HEADING.test(line);
    return !isInside;
  });
  return kept
    .map(({ text: line }) => line)
    .join('\n')
    .replace(/\n---\s*$/, '');
}
