// Which parts of a note are code or header: nothing in them is an embed. Stored anchors rest on these very
// rules, so they follow no other reader of Markdown.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { iterateLines, textOf } from './lines.ts';

export interface FencedBlock {
  /** Of the opening line. */
  start: number;
  /** Of the closing line's text. */
  end: number;
  /** First word behind the fence. */
  lang: string;
  contentStart: number;
  contentEnd: number;
  /** False when it runs to the end of the text. */
  closed: boolean;
}

export type Range = readonly [from: number, to: number];

export function parseFenceOpen(line: string): { run: string; info: string } | undefined {
  const [, run, info] = /^ {0,3}(`{3,}|~{3,})[ \t]*([^\r]*)$/.exec(line) ?? [];
  if (run === undefined || info === undefined) return undefined;
  return run.startsWith('`') && info.includes('`') ? undefined : { run, info };
}

export function isFenceClose(line: string, run: string): boolean {
  const close = /^ {0,3}(`{3,}|~{3,})[ \t]*$/.exec(line)?.[1];
  return close !== undefined && close[0] === run[0] && close.length >= run.length;
}

export function findFencedBlocks(text: string): FencedBlock[] {
  const blocks: FencedBlock[] = [];
  let open: (FencedBlock & { run: string }) | undefined;
  const close = (contentEnd: number, end: number, closed: boolean) => {
    const { run: _, ...block } = open!;
    blocks.push({ ...block, contentEnd, end, closed });
    open = undefined;
  };
  for (const line of iterateLines(text, frontmatterEnd(text))) {
    const written = textOf(text, line);
    if (open) {
      if (isFenceClose(written, open.run)) close(line.start, line.end, true);
      continue;
    }
    const fence = parseFenceOpen(written);
    if (!fence) continue;
    const lang = fence.info.trim().split(/\s/, 1)[0]!;
    const contentStart = Math.min(line.next, text.length);
    const { start } = line;
    open = { start, end: 0, lang, contentStart, contentEnd: 0, closed: false, run: fence.run };
  }
  if (open) close(text.length, text.length, false);
  return blocks;
}

/** Code within the lines: from a run of backticks to the next one as long in its paragraph. */
function findCodeSpans(text: string, masked: readonly Range[]): Range[] {
  const runs = [...text.matchAll(/`+/g)].filter(({ index }) => !inRanges(index, masked));
  if (runs.length === 0) return [];
  const breaks = Array.from(text.matchAll(/\n(?=[ \t]*\r?\n)/g), ({ index }) => index);
  const spans: Range[] = [];
  /** Places of the runs of each length, in order. */
  const byLength = Map.groupBy(runs.keys(), (at) => runs[at]![0].length);
  let nextBreak = 0;
  for (let at = 0; at < runs.length; at++) {
    const [{ length }] = runs[at]!;
    const end = runs[at]!.index + length;
    while (breaks[nextBreak]! < end) nextBreak++;
    const same = byLength.get(length)!;
    while (same[0]! <= at) same.shift();
    const partner = runs[same[0] ?? -1];
    if (!partner || partner.index >= (breaks[nextBreak] ?? Number.POSITIVE_INFINITY)) continue;
    spans.push([runs[at]!.index, partner.index + length]);
    at = same[0]!;
  }
  return spans;
}

/** Header and code, in order and apart from each other. */
export function maskedRanges(text: string): Range[] {
  const bodyStart = frontmatterEnd(text);
  const blocks = findFencedBlocks(text).map(({ start, end }): Range => [start, end]);
  const masked: Range[] = bodyStart > 0 ? [[0, bodyStart], ...blocks] : blocks;
  return mergedRanges([...masked, ...findCodeSpans(text, masked)]);
}

export function mergedRanges(ranges: readonly Range[]): Range[] {
  const merged: [number, number][] = [];
  for (const [from, to] of ranges.toSorted((a, b) => a[0] - b[0])) {
    const last = merged.at(-1);
    if (last && from <= last[1]) last[1] = Math.max(last[1], to);
    else merged.push([from, to]);
  }
  return merged;
}

/** Ranges as `maskedRanges` gives them. */
export function inRanges(offset: number, ranges: readonly Range[]): boolean {
  let [low, high] = [0, ranges.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ranges[middle]![1] > offset) high = middle;
    else low = middle + 1;
  }
  return low < ranges.length && offset >= ranges[low]![0];
}
