// What changes in a note when a drawing comes, goes or shows otherwise. Nothing here breaks a table, a list,
// code or a link: where it would, there is no change.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import type { TextRange } from './anchors.ts';
import { findFencedBlocks, inRanges, maskedRanges, mergedRanges } from './blocks.ts';
import {
  type EmbedDisplay,
  effectiveEmbedDisplay,
  embedsOfDrawings,
  findVisualEmbeds,
  freeSides,
  refindEmbed,
  type VisualEmbed,
  visualEmbedMarkup,
} from './embeds.ts';
import {
  isBlank,
  iterateLines,
  type Line,
  lineAbove,
  lineAt,
  lineBelow,
  lineBreakOf,
  textOf,
} from './lines.ts';
import { LINE_MARKERS } from './projection.ts';

/** In the text as it was before. */
export interface TextChange {
  from: number;
  to: number;
  insert: string;
}

export interface EmbedInsertion {
  change: TextChange;
  /** Where the cursor goes, in the new text. */
  caret: number;
}

/** Where a new drawing goes. */
export interface EmbedPlace {
  /** What was selected; null for the whole note. */
  range: TextRange | null;
  insertAt: number;
}

/** Undefined when there is no such place for it. */
export function placeEmbed(
  text: string,
  { range, insertAt }: EmbedPlace,
  name: string,
  display: EmbedDisplay,
): EmbedInsertion | undefined {
  if (display !== 'inline') return insertBlock(text, insertAt, visualEmbedMarkup(name, display));
  const at = range && inlineInsertionPoint(text, range);
  if (at === null || at === undefined) return undefined;
  const before = at === 0 || /[ \t]/.test(text[at - 1]!) ? '' : ' ';
  const after = /^[\p{L}\p{N}]/u.test(text.slice(at, at + 2)) ? ' ' : '';
  const insert = before + visualEmbedMarkup(name, 'inline') + after;
  return { change: { from: at, to: at, insert }, caret: at };
}

/** As a paragraph of its own, behind the paragraph or the code at `position`. */
export function insertBlock(text: string, position: number, markup: string): EmbedInsertion {
  const lineBreak = lineBreakOf(text);
  const bodyStart = frontmatterEnd(text);
  const wanted = Math.max(bodyStart, Math.min(position, text.length));
  const block = findFencedBlocks(text).find(({ start, end }) => wanted >= start && wanted <= end);
  const at = block
    ? block[block.closed ? 'end' : 'start']
    : (paragraphEndAt(text, wanted, bodyStart) ?? bodyStart);
  const [head, tail] = [text.slice(0, at), text.slice(at)];
  const breaks = /[\r\n]*$/.exec(head)![0].replaceAll('\r', '').length;
  const before = head === '' ? '' : lineBreak.repeat(Math.max(0, 2 - breaks));
  const isApart = /^(?:\r?\n)?$|^\r?\n[^\S\n]*(?:\n|$)/.test(tail);
  const after = isApart ? '' : lineBreak.repeat(/^\r?\n/.test(tail) ? 1 : 2);
  return {
    change: { from: at, to: at, insert: before + markup + after },
    caret: (head + before).replace(/[\r\n]+$/, '').length,
  };
}

function paragraphEndAt(text: string, position: number, bodyStart: number): number | undefined {
  const lines = [...iterateLines(text, bodyStart)];
  const isFull = (line: Line | undefined) => line !== undefined && !isBlank(textOf(text, line));
  const here = lines.findIndex(({ next }) => position < next);
  let at = here === -1 ? lines.length - 1 : here;
  while (at >= 0 && !isFull(lines[at])) at--;
  if (at === -1) at = lines.findIndex(isFull);
  if (at === -1) return undefined;
  while (isFull(lines[at + 1]) && !opensFence(textOf(text, lines[at + 1]!))) at++;
  return lines[at]!.end;
}

function opensFence(line: string): boolean {
  return /^ {0,3}(?:`{3}|~{3})/.test(line);
}

/** Right behind the last word of a selection, where a drawing can stand inside its sentence. */
export function inlineInsertionPoint(text: string, range: TextRange): number | undefined {
  const start = Math.max(0, range.from);
  const selected = text.slice(start, Math.min(range.to, text.length));
  const end = start + selected.trimEnd().length;
  if (end <= start || start < frontmatterEnd(text)) return undefined;
  if (findFencedBlocks(text).some((block) => block.start <= end && block.end >= start)) {
    return undefined;
  }
  const masked = maskedRanges(text);
  if (inRanges(end - 1, masked) && inRanges(end, masked)) return undefined;
  if (isInTable(text, start) || isInTable(text, end - 1)) return undefined;

  const [first, last] = [lineAt(text, start), lineAt(text, end - 1)];
  if (first.start === last.start) {
    if (!holdsText(textOf(text, first))) return undefined;
  } else {
    const lines = text.slice(first.start, last.end).split(/\r?\n/);
    if (!lines.every(isPlainTextLine)) return undefined;
  }
  const at = end - last.start;
  const links = textOf(text, last).matchAll(/!?\[\[[^\]\n]*\]\]|!?\[[^\]\n]*\]\([^)\n]*\)/g);
  const isInLink = links.some(({ 0: link, index }) => at > index && at < index + link.length);
  return isInLink ? undefined : end;
}

/** None when the embed already shows so; undefined when it cannot. */
export function changeEmbedDisplay(
  text: string,
  embed: VisualEmbed,
  display: EmbedDisplay,
): TextChange[] | undefined {
  const found = refindEmbed(text, embed);
  if (!found) return undefined;
  const current = effectiveEmbedDisplay(text, found);
  if (current === display) return [];
  if (current === 'inline') return inlineToBlock(text, found, display);
  if (display === 'inline') return blockToInline(text, found);
  const insert = visualEmbedMarkup(found.target, display);
  return [{ from: found.start, to: found.end, insert }];
}

function inlineToBlock(
  text: string,
  { target, start, end }: VisualEmbed,
  display: EmbedDisplay,
): TextChange[] | undefined {
  if (isInTable(text, start)) return undefined;
  const line = lineAt(text, start);
  const rest = text.slice(line.start, start) + text.slice(end, line.end);
  const markup = visualEmbedMarkup(target, display);
  if (isBlank(rest)) {
    const { up, down } = freeSides(text, start);
    const lineBreak = lineBreakOf(text);
    const insert = (up ? '' : lineBreak) + markup + (down ? '' : lineBreak);
    return [{ from: line.start, to: line.end, insert }];
  }
  if (/^\s*(?:(?:>|[-*+]|\d{1,9}[.)])\s*)+$/.test(rest)) return undefined;
  const changes = [
    removeInlineEmbedChange(text, { start, end }),
    insertBlock(text, start, markup).change,
  ];
  return applyTextChanges(text, changes) === undefined ? undefined : changes;
}

/** To the end of the paragraph above. */
function blockToInline(text: string, { target, start }: VisualEmbed): TextChange[] | undefined {
  if (isInTable(text, start)) return undefined;
  const bodyStart = frontmatterEnd(text);
  let above = lineAbove(text, lineAt(text, start));
  while (above && isBlank(textOf(text, above))) above = lineAbove(text, above);
  if (!above || above.start < bodyStart) return undefined;
  const written = textOf(text, above);
  const { start: aboveStart, end: aboveEnd } = above;
  const isCode = findFencedBlocks(text).some(
    (block) => block.start <= aboveStart && block.end >= aboveStart,
  );
  if (isCode || !isPlainTextLine(written) || isInTable(text, aboveStart)) return undefined;
  const at = aboveStart + written.replace(/[ \t]*\\?[ \t]*$/, '').length;
  const removed = embedLineRange(text, start);
  const isLast = removed.to === text.length && !text.endsWith('\n');
  return [
    { from: at, to: at, insert: ` ${visualEmbedMarkup(target, 'inline')}` },
    { from: isLast ? aboveEnd : removed.from, to: removed.to, insert: '' },
  ];
}

const CLOSING = /^[.,;:!?)\]}%»”…]/;

/** Takes an embed out of its sentence, with the blank that came with it. */
export function removeInlineEmbedChange(
  text: string,
  { start, end }: Pick<VisualEmbed, 'start' | 'end'>,
): TextChange {
  const line = lineAt(text, start);
  const [head, tail] = [text.slice(line.start, start), text.slice(end, line.end)];
  const before = head.length - head.replace(/[ \t]+$/, '').length;
  const after = tail.length - tail.replace(/^[ \t]+/, '').length;
  const withBefore = { from: start - before, to: end, insert: '' };
  const withAfter = { from: start, to: end + after, insert: '' };
  // The blank behind a line's marker belongs to the marker.
  if (LINE_MARKERS.exec(head)![0] === head) return withAfter;
  if (isBlank(tail) || (before > 0 && after === 0 && CLOSING.test(tail))) return withBefore;
  if (before > 0) return withAfter;
  const isGlued = /[\p{L}\p{N}]$/u.test(head) && /^[\p{L}\p{N}]/u.test(tail);
  return { from: start, to: end, insert: isGlued ? ' ' : '' };
}

/** The text as it was before drawings were put into its sentences. */
export function withoutInlineEmbeds(text: string): string {
  const inline = embedsOfDrawings(text).filter(({ display }) => display === 'inline');
  return inline.reduceRight((rest, embed) => {
    const { from, to, insert } = removeInlineEmbedChange(rest, embed);
    return rest.slice(0, from) + insert + rest.slice(to);
  }, text);
}

/** Everything to delete so that a note no longer shows the drawing. */
export function embedRemovalRanges(text: string, name: string): TextRange[] {
  const ranges = findVisualEmbeds(text)
    .filter(({ target }) => target === name)
    .map((embed) =>
      embed.display === 'inline' ? embedRange(embed) : embedLineRange(text, embed.start),
    )
    .map(({ from, to }) => [from, to] as const);
  return mergedRanges(ranges).map(([from, to]) => ({ from, to }));
}

function embedRange({ start, end }: VisualEmbed): TextRange {
  return { from: start, to: end };
}

/** The embed's line, with one of the blank lines around it. */
function embedLineRange(text: string, offset: number): TextRange {
  const line = lineAt(text, offset);
  const [above, below] = [lineAbove(text, line), lineBelow(text, line)];
  const within = (end: number) => Math.min(end, text.length);
  if (below && isBlank(textOf(text, below))) return { from: line.start, to: within(below.next) };
  const isBlankAbove = above !== undefined && isBlank(textOf(text, above));
  return { from: isBlankAbove ? above.start : line.start, to: within(line.next) };
}

/** Undefined when the changes touch each other or lie outside the text. */
export function applyTextChanges(text: string, changes: readonly TextChange[]): string | undefined {
  let [changed, done] = ['', 0];
  for (const { from, to, insert } of changes.toSorted((a, b) => a.from - b.from || a.to - b.to)) {
    if (from < done || to < from || to > text.length) return undefined;
    changed += text.slice(done, from) + insert;
    done = to;
  }
  return changed + text.slice(done);
}

/** Whether a table goes through the line: some have no bar at their sides. */
function isInTable(text: string, offset: number): boolean {
  const line = lineAt(text, offset);
  if (/^ {0,3}\|/.test(textOf(text, line))) return true;
  const isRule = (written: string) => /^(?=.*\|)(?=.*-)[ \t|:-]+$/.test(written);
  for (const next of [lineAbove, lineBelow]) {
    for (let at: Line | undefined = line; at; at = next(text, at)) {
      const written = textOf(text, at);
      if (isBlank(written)) break;
      if (isRule(written)) return true;
    }
  }
  return false;
}

const BLOCK_STARTS = [
  /^ {0,3}#{1,6}(?:[ \t]|$)/,
  /^ {0,3}>/,
  /^ {0,3}(?:[-*+]|\d{1,9}[.)])(?:[ \t]|$)/,
  /^ {0,3}(?:`{3}|~{3})/,
  /^ {0,3}([-*_])(?:[ \t]*\1){2,}[ \t]*$/,
  /^ {0,3}(?:=+|-+)[ \t]*$/,
  /^(?: {4}|\t)/,
  /^ {0,3}</,
  /^ {0,3}\[\^[^\]]+\]:/,
  /^ {0,3}\[[^\]]+\]:[ \t]*\S/,
  /^ {0,3}\$\$/,
  /^ {0,3}\|/,
];

/** Whether a line is words of a paragraph, and more than links. */
function isPlainTextLine(line: string): boolean {
  if (isBlank(line) || BLOCK_STARTS.some((start) => start.test(line))) return false;
  return !isBlank(line.replace(/!?\[\[[^\]\n]*\]\]/g, ''));
}

/** As above, also for a point of a list and a quote. */
function holdsText(line: string): boolean {
  const markers = /^ {0,3}(?:>[ \t]?)*(?:(?:[-*+]|\d{1,9}[.)])[ \t]+(?:\[[ xX]\][ \t]+)?)?/;
  return isPlainTextLine(line) || isPlainTextLine(line.replace(markers, ''));
}
