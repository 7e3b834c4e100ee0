// The fenced blocks of a note, as the drawings in the editor count them.

import { type FenceInfo, parseFenceInfo } from '../../../common/render/fences.ts';
import { perDocument, textOf } from '../scans.ts';
import type { Block } from './drawn.ts';

export interface Fence extends Block {
  info: FenceInfo;
  /** The lines between its first and its last. */
  code: string;
}

/** A fence ends at the next line of backticks or tildes. Nothing counts from an open one on. */
export const closedFences = perDocument((doc): readonly Fence[] => {
  const text = textOf(doc);
  if (!text.includes('```') && !text.includes('~~~')) return [];
  const fences: Fence[] = [];
  let open: RegExpExecArray | undefined;
  for (const line of text.matchAll(/^[ \t]*(?:`{3,}|~{3,})(.*)$/gm)) {
    if (!open) {
      open = line;
    } else if (line[1]!.trim() === '') {
      const from = open.index;
      const code = text.slice(from + open[0].length + 1, Math.max(0, line.index - 1));
      const to = line.index + line[0].length;
      fences.push({ from, to, info: parseFenceInfo(open[1]), code });
      open = undefined;
    }
  }
  return fences;
});
