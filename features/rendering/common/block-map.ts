// Which rendered block shows a line of a note's source, and where each block begins in it.

import { parseBlocks } from './blocks.ts';
import { readBody, stripFrontmatter } from './body.ts';

/** Lines count from 1, as editors count them; blocks from 0, as the elements of the reading view. */
export interface BlockMap {
  /** A blank line belongs to the block after it. -1 in the header, behind the end, without blocks. */
  blockOf(line: number): number;
  /** -1 when there is no such block. */
  startOf(block: number): number;
}

export function noteBlockMap(text: string | null | undefined): BlockMap {
  const note = text ?? '';
  const { lines, tape } = readBody(note);
  const header = note.slice(0, note.length - stripFrontmatter(note).length);

  // The source line of each line read: one may stand for several, such as a fenced block.
  let next = header.split('\n').length;
  const firstLine = next;
  const sourceLines = lines.map((line) => {
    const at = next;
    next += 1 + tape.hiddenLines(line);
    return at;
  });
  const starts = parseBlocks(lines, tape).map(({ first }) => sourceLines[first]!);

  return {
    blockOf(line) {
      if (line < firstLine || line >= next || starts.length === 0) return -1;
      const isBlank = lines[lastAtMost(sourceLines, line)]!.trim() === '';
      return Math.min(lastAtMost(starts, line) + (isBlank ? 1 : 0), starts.length - 1);
    },
    startOf: (block) => starts[block] ?? -1,
  };
}

/** Index of the last number that is not above `limit`, in a rising list; -1 if all are. */
function lastAtMost(numbers: readonly number[], limit: number): number {
  let from = 0;
  let to = numbers.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    if (numbers[middle]! <= limit) from = middle + 1;
    else to = middle;
  }
  return from - 1;
}
