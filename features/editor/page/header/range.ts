// Where the header of the note being written lies.

import type { EditorState } from '@codemirror/state';
import {
  FRONTMATTER_SCAN_MAX_CHARS,
  type FrontmatterSpan,
  frontmatterSpan,
} from '#vault/common/header/frontmatter.ts';
import { perDocument } from '../scans.ts';

/** No header that counts reaches beyond this. */
const SCAN_LENGTH = FRONTMATTER_SCAN_MAX_CHARS + 4096;
/** Most headers end long before. */
const USUAL_LENGTH = 1024;

export const frontmatterSpanOf: (doc: EditorState['doc']) => FrontmatterSpan = perDocument(
  (doc) => {
    const head = doc.sliceString(0, USUAL_LENGTH);
    const span = frontmatterSpan(head);
    const isSeenWhole = span.kind === 'ok' && span.end < head.length;
    if (isSeenWhole || !/^\uFEFF?---/.test(head)) return span;
    return frontmatterSpan(doc.sliceString(0, SCAN_LENGTH));
  },
);

export interface HeaderRange {
  from: 0;
  /** The end of the closing fence's line. */
  to: number;
  /** Keys at the top level. */
  count: number;
}

/** Null without a readable header. */
export function frontmatterFoldRange({ doc }: Pick<EditorState, 'doc'>): HeaderRange | null {
  return foldRange(doc);
}

const foldRange = perDocument((doc): HeaderRange | null => {
  const span = frontmatterSpanOf(doc);
  if (span.kind !== 'ok') return null;
  const yaml = doc.sliceString(span.yamlFrom, span.yamlTo);
  const count = yaml.match(/^[A-Za-z0-9_-]+[ \t]*:/gm)?.length ?? 0;
  return { from: 0, to: doc.lineAt(span.closeFrom).to, count };
});
