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
 * The fences that show more than their code. A fence ends at the next line of backticks or tildes;
 * nothing counts from an open one on.
 */
export const drawnFences = perDocument((doc): readonly Fence[] => {
  const fences: Fence[] = [];
  if (drawnLines(doc).length === 0) return fences;
  let open: { from: number; to: number; info: string } | undefined;
  for (const { from, text } of fenceLines(doc)) {
    const to = from + text.length;
    const info = text.replace(FENCE_RE, '').trim();
    if (!open) {
      open = { from, to, info };
    } else if (info === '') {
      if (DRAWN_RE.test(open.info)) {
        const code = doc.sliceString(open.to + 1, from - 1);
        fences.push({ from: open.from, to, info: parseFenceInfo(open.info), code });
      }
      open = undefined;
    }
  }
  return fences;
});
