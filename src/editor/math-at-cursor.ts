// Whether a place in a note lies inside a formula, also one that is still being written.

import { findMath, type MathSpan } from '../../common/render/math-spans.ts';

export interface MathAtCursor {
  /** The formula without its dollars. */
  from: number;
  to: number;
  tex: string;
  display: boolean;
}

/**
 * Looks for a block between lines of `$$` first, and only then within the line of the position.
 * Offsets in the result count from the start of the text, and null means the position is in no
 * formula.
 */
export function mathAtCursor(text: string, position: number): MathAtCursor | null {
  if (!text.includes('$')) return null;
  const fences = fencesIn(text);
  const block = displayMathBlockAt(text, fences, position);
  if (block) return { ...block, tex: text.slice(block.from, block.to), display: true };

  const start = text.lastIndexOf('\n', position - 1) + 1;
  const end = lineEnd(text, position);
  // Fenced and inline code is overwritten with as many spaces, so its dollars do not count while
  // every column stays where it was.
  const line = fences
    .filter((fence) => fence.from < end && fence.to > start)
    .reduce((line, { from, to }) => blanked(line, from - start, to - start), text.slice(start, end))
    .replace(/`[^`]*`/g, (code) => ' '.repeat(code.length));
  const found = mathInLine(line, position - start);
  return found && { ...found, from: start + found.from, to: start + found.to };
}

interface Range {
  from: number;
  to: number;
}

/** Stretches of fenced code, as reading masks them. */
function fencesIn(text: string): Range[] {
  const fences: Range[] = [];
  // Marks are paired wherever they stand. A last one without a partner masks nothing.
  for (let from = text.indexOf('```'); from >= 0; ) {
    const close = text.indexOf('```', from + 3);
    if (close < 0) break;
    fences.push({ from, to: close + 3 });
    from = text.indexOf('```', close + 3);
  }
  return fences;
}

function blanked(line: string, from: number, to: number): string {
  // A fence may begin before this line or end after it, so both ends are clamped to the line.
  const [start, end] = [Math.max(0, from), Math.min(line.length, to)];
  return line.slice(0, start) + ' '.repeat(end - start) + line.slice(end);
}

/** What stands between two lines that hold nothing but `$$`, or behind one that nothing closes. */
function displayMathBlockAt(
  text: string,
  fences: readonly Range[],
  position: number,
): Range | null {
  // Lines of `$$` open and close in turn; this holds where the content of the current block
  // starts, or undefined between blocks.
  let open: number | undefined;
  for (let at = text.indexOf('$$'); at >= 0; ) {
    const start = text.lastIndexOf('\n', at) + 1;
    const end = lineEnd(text, at);
    const isDollars = text.slice(start, end).trim() === '$$';
    if (isDollars && !fences.some(({ from, to }) => from <= at && at < to)) {
      if (open === undefined) {
        // This block opens after the position, and so would every later one.
        if (start > position) return null;
        open = end + 1;
      } else {
        // In an empty block the closing line starts right at open, so start - 1 would fall before
        // it; the maximum keeps the range from turning backwards.
        if (open <= position && position <= start)
          return { from: open, to: Math.max(open, start - 1) };
        // A block that ended earlier is forgotten and the search goes on. Otherwise the position
        // is on one of the dollar lines, which is not inside.
        if (end < position) open = undefined;
        else return null;
      }
    }
    // Continuing from the line's end means that each line is judged once.
    at = text.indexOf('$$', end);
  }
  return open !== undefined && open <= position ? { from: open, to: text.length } : null;
}

function lineEnd(text: string, position: number): number {
  const end = text.indexOf('\n', position);
  return end < 0 ? text.length : end;
}

function mathInLine(line: string, column: number): MathAtCursor | null {
  const spans = findMath(line);
  for (const { start, end, tex, display } of spans) {
    const width = display ? 2 : 1;
    // For `$x$` at column 0 this gives 1 to 2, and a cursor at either edge counts as inside.
    const [from, to] = [start + width, end - width];
    if (from <= column && column <= to) return { from, to, tex, display };
    // The cursor is between the two opening dollars.
    if (start < column && column < from) return null;
  }
  return openMath(line, column, spans);
}

/** A formula whose closing dollar is still to come. */
function openMath(line: string, column: number, spans: readonly MathSpan[]): MathAtCursor | null {
  // Matching `$$` first keeps a pair from counting as two single dollars; escaped ones are passed
  // over. An odd number of singles before the cursor means that the last is still open.
  const dollars = [...line.slice(0, column).matchAll(/\$\$|(?<!\\)\$/g)].filter(
    ([dollar]) => dollar === '$',
  );
  const at = dollars.at(-1)?.index;
  if (at === undefined || dollars.length % 2 === 0) return null;
  // A dollar followed by a blank or by the end of the line opens nothing.
  if (!/\S/.test(line[at + 1] ?? '')) return null;
  // A dollar that belongs to a finished formula cannot open another.
  if (spans.some(({ start, end }) => start <= at && at < end)) return null;
  const rest = line.slice(at + 1);
  // `a $x+1` with the cursor at its end gives 3 to 6 and the formula `x+1`.
  return { from: at + 1, to: line.length, tex: rest.split('$')[0]!, display: false };
}
