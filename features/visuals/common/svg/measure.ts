// How much room words take, and how they break into lines. No font is asked: a drawing is the same to the byte
// wherever it is made.

import { GEIST_RUNS } from './geist-advances.ts';
import { cleanText } from './xml-text.ts';

/** Changes with the widths. */
export const METRICS_VERSION = 'geist-d34e4e16';

export type FontWeight = 400 | 500 | 600 | 700;

export interface TextLayout {
  lines: string[];
  /** Of the widest line. */
  width: number;
  height: number;
  size: number;
  weight: FontWeight;
  lineHeight: number;
  /** A word did not fit on a line. */
  broken: boolean;
  /** The last line ends with "…". */
  truncated: boolean;
}

/** For kerning, and for the fonts that stand in where Geist is not installed. */
const SAFETY = 1.06;
const WEIGHTS: readonly FontWeight[] = [400, 500, 600, 700];
/** The mean of plain letters and digits, for letters that the font lacks. */
const FALLBACK = [593, 607, 620, 634];
const WIDE =
  /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe6f\uff00-\uff60\uffe0-\uffe6\u{1f300}-\u{1faff}\u{20000}-\u{3fffd}]/u;

let advances: Map<string, readonly number[]> | undefined;

function advanceTable(): Map<string, readonly number[]> {
  if (advances) return advances;
  advances = new Map();
  for (const run of GEIST_RUNS) {
    const [first = '', list = ''] = run.split(':');
    const values = list.split(',').map(Number);
    for (let at = 0; at < values.length; at += 4) {
      const letter = String.fromCodePoint(Number(first) + at / 4);
      advances.set(letter, values.slice(at, at + 4));
    }
  }
  return advances;
}

export function textWidth(text: string, size: number, weight: FontWeight): number {
  const table = advanceTable();
  const column = WEIGHTS.indexOf(weight);
  let units = 0;
  for (const letter of text) units += table.get(letter)?.[column] ?? foreignWidth(letter, column);
  return (units / 1000) * size * SAFETY;
}

function foreignWidth(letter: string, column: number): number {
  if (isMark(letter)) return 0;
  return WIDE.test(letter) ? 1000 : FALLBACK[column]!;
}

function isMark(letter: string): boolean {
  return /^\p{M}/u.test(letter);
}

/** Breaks the text where it is wider than `maxWidth`, into three lines at most. */
export function layoutText(
  raw: string,
  maxWidth: number,
  size: number,
  weight: FontWeight,
  maxLines = 3,
): TextLayout {
  const width = (text: string) => textWidth(text, size, weight);
  const limit = Math.max(maxWidth, 1);
  const { lines, broken, truncated } = wrapText(cleanText(raw), limit, width, maxLines);
  const lineHeight = Math.round(1.3 * size);
  return {
    lines,
    broken,
    truncated,
    size,
    weight,
    lineHeight,
    width: Math.max(0, ...lines.map(width)),
    height: lines.length * lineHeight,
  };
}

function wrapText(
  text: string,
  limit: number,
  width: (text: string) => number,
  maxLines: number,
): Pick<TextLayout, 'lines' | 'broken' | 'truncated'> {
  const lines: string[] = [];
  const blank = width(' ');
  let line = '';
  let taken = 0;
  let broken = false;
  const cut = () => {
    lines.push(withEllipsis(lines.pop()!, limit, width));
    return { lines, broken, truncated: true };
  };
  for (const word of text === '' ? [] : text.split(' ')) {
    const wordWidth = width(word);
    if (line !== '' && taken + blank + wordWidth <= limit) {
      line += ` ${word}`;
      taken += blank + wordWidth;
      continue;
    }
    if (line !== '') {
      lines.push(line);
      if (lines.length === maxLines) return cut();
    }
    const pieces = wordWidth <= limit ? [word] : breakWord(word, limit, width);
    broken ||= pieces.length > 1;
    for (const piece of pieces.slice(0, -1)) {
      lines.push(piece);
      if (lines.length === maxLines) return cut();
    }
    line = pieces.at(-1)!;
    taken = width(line);
  }
  if (line !== '') lines.push(line);
  return { lines, broken, truncated: false };
}

function breakWord(word: string, limit: number, width: (text: string) => number): string[] {
  const pieces: string[] = [];
  let piece = '';
  for (const cluster of clusters(word)) {
    if (piece !== '' && width(piece + cluster) > limit) {
      pieces.push(piece);
      piece = '';
    }
    piece += cluster;
  }
  return [...pieces, piece];
}

function withEllipsis(line: string, limit: number, width: (text: string) => number): string {
  const kept = clusters(line);
  while (kept.length > 0 && width(`${kept.join('')}…`) > limit) kept.pop();
  return `${kept.join('').trimEnd()}…`;
}

/** What must not be cut in two: a letter with its marks, an emoji of several signs. */
function clusters(text: string): string[] {
  const found: string[] = [];
  let last = '';
  for (const letter of text) {
    const joins = last === '\u200d' || letter === '\u200d' || isMark(letter);
    if (joins && found.length > 0) found.push(found.pop()! + letter);
    else found.push(letter);
    last = letter;
  }
  return found;
}
