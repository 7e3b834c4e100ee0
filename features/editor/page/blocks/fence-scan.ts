// The fenced blocks of a note, as the drawings in the editor count them.

import { type FenceInfo, parseFenceInfo } from '#features/rendering/common/fences.ts';
import { findLines, perDocument } from '../scans.ts';
import type { Block } from './drawn.ts';

export interface Fence extends Block {
  info: FenceInfo;
  /** Its text, without the first and the last line. */
  code: string;
}

const FENCE_RE = /^[ \t]*(?:`{3,}|~{3,})/;

const fenceLines = findLines((line) => FENCE_RE.test(line));

const DRAWN_RE = /^(?:mermaid|smiles|html?)\b/i;

const drawnLines = findLines(
  (line) => FENCE_RE.test(line) && DRAWN_RE.test(line.replace(FENCE_RE, '').trim()),
);

/**
 * The fences that show more than their code. A fence ends at the next line of as many backticks or
 * tildes, or else of fewer; nothing counts from an open one on.
 */
export const drawnFences = perDocument((doc): readonly Fence[] => {
  const fences: Fence[] = [];
  if (drawnLines(doc).length === 0) return fences;
  const lines = fenceLines(doc).map(({ from, text }) => {
    const marks = FENCE_RE.exec(text)![0];
    const info = text.slice(marks.length).trim();
    return { from, to: from + text.length, width: marks.trim().length, info };
  });
  for (let at = 0; at < lines.length; at++) {
    const open = lines[at]!;
    const closes = (width: number) =>
      lines.findIndex((line, index) => index > at && line.info === '' && line.width >= width);
    const long = open.width > 3 ? closes(open.width) : -1;
    const close = long === -1 ? closes(3) : long;
    if (close === -1) break;
    const { from, to } = lines[close]!;
    if (DRAWN_RE.test(open.info)) {
      const code = doc.sliceString(open.to + 1, from - 1);
      fences.push({ from: open.from, to, info: parseFenceInfo(open.info), code });
    }
    at = close;
  }
  return fences;
});
