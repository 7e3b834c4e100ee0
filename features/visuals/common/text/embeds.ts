// Where a note shows drawings, and how large.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { VISUAL_NOTE_NAME_RE } from '#vault/common/paths/index-infra.ts';
import { inRanges, maskedRanges } from './blocks.ts';
import { isBlank, lineAbove, lineAt, lineBelow, textOf } from './lines.ts';

/** `page`: a small card; `inline`: inside a sentence. */
export type EmbedDisplay = 'page' | 'block' | 'inline';

export interface VisualEmbed {
  /** Name of the drawing's note. */
  target: string;
  display: EmbedDisplay;
  start: number;
  end: number;
}

const EMBED = /!\[\[([^[\]\n]{1,300})\]\]/g;

/** In their order. Some may name another kind of note. */
export function findVisualEmbeds(text: string): VisualEmbed[] {
  if (!text.includes('![[')) return [];
  const masked = maskedRanges(text);
  return [...text.matchAll(EMBED)].flatMap(({ 0: markup, 1: body = '', index: start }) => {
    const [name = '', option] = body.split('|', 2);
    const target = name.trim();
    const isVisual =
      /^[^#^/\\]+$/.test(target) &&
      !/\.[\p{L}\p{N}]{1,8}$/u.test(target) &&
      (option === undefined || /^[^|]*\|\s*page\s*$/i.test(body));
    if (!isVisual || isEscaped(text, start) || inRanges(start, masked)) return [];
    const end = start + markup.length;
    const line = lineAt(text, start);
    const isLone = isBlank(text.slice(line.start, start)) && isBlank(text.slice(end, line.end));
    const display = !isLone ? 'inline' : option === undefined ? 'block' : 'page';
    return [{ target, display, start, end }];
  });
}

/** Those of drawings, as far as their names tell. */
export function embedsOfDrawings(text: string): VisualEmbed[] {
  return findVisualEmbeds(text).filter(({ target }) => VISUAL_NOTE_NAME_RE.test(target));
}

export function isEscaped(text: string, at: number): boolean {
  const backslashes = /\\*$/.exec(text.slice(Math.max(0, at - 100), at))![0].length;
  return backslashes % 2 === 1;
}

export function visualEmbedMarkup(name: string, display: EmbedDisplay): string {
  return display === 'page' ? `![[${name}|page]]` : `![[${name}]]`;
}

/** The embed as it stands in a text that may have changed since. */
export function refindEmbed(text: string, embed: VisualEmbed): VisualEmbed | undefined {
  const same = findVisualEmbeds(text).filter(({ target }) => target === embed.target);
  const exact = same.find(({ start, end }) => start === embed.start && end === embed.end);
  return exact ?? (same.length === 1 ? same[0] : undefined);
}

/** Whether the embed's line is free above and below: else Markdown makes it a part of a paragraph. */
export function freeSides(text: string, offset: number): { up: boolean; down: boolean } {
  const line = lineAt(text, offset);
  const [above, below] = [lineAbove(text, line), lineBelow(text, line)];
  const isFree = (written: string) => isBlank(written) || /^ {0,3}#{1,6}(?:[ \t]|$)/.test(written);
  const isFirst = !above || line.start === frontmatterEnd(text);
  return {
    up: isFirst || isFree(textOf(text, above)),
    down: !below || isFree(textOf(text, below)),
  };
}

/** How the embed really shows: one that touches text is drawn inside it. */
export function effectiveEmbedDisplay(text: string, { display, start }: VisualEmbed): EmbedDisplay {
  const { up, down } = freeSides(text, start);
  return up && down ? display : 'inline';
}
