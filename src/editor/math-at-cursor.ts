// Whether a place in a note lies inside a formula, also one that is still being written.

import { findMath, type MathSpan, maskFences } from '../../common/render/math-spans.ts';

export interface MathAtCursor {
  /** The formula without its dollars. */
  from: number;
  to: number;
  tex: string;
  display: boolean;
}

export function mathAtCursor(text: string, position: number): MathAtCursor | null {
  if (!text.includes('$')) return null;
  const masked = withoutFences(text);
  const block = displayMathBlockAt(masked, position);
  if (block) return { ...block, tex: text.slice(block.from, block.to), display: true };

  const start = masked.lastIndexOf('\n', position - 1) + 1;
  const end = masked.indexOf('\n', position);
  const line = masked
    .slice(start, end < 0 ? undefined : end)
    .replace(/`[^`\n]*`/g, (code) => ' '.repeat(code.length));
  const found = mathInLine(line, position - start);
  return found && { ...found, from: start + found.from, to: start + found.to };
}

let last = { text: '', masked: '' };

/** Several extensions ask about one text after each key. */
function withoutFences(text: string): string {
  if (last.text !== text) last = { text, masked: maskFences(text) };
  return last.masked;
}

/** What stands between two lines that hold nothing but `$$`, or behind one that nothing closes. */
function displayMathBlockAt(text: string, position: number): { from: number; to: number } | null {
  let open: number | undefined;
  for (const { index, 0: line } of text.matchAll(/^[^\S\n]*\$\$[^\S\n]*$/gm)) {
    const next = index + line.length + 1;
    if (open === undefined) {
      if (index > position) return null;
      open = next;
    } else {
      if (open <= position && position <= index)
        return { from: open, to: Math.max(open, index - 1) };
      if (next > position) return null;
      open = undefined;
    }
  }
  return open !== undefined && open <= position ? { from: open, to: text.length } : null;
}

function mathInLine(line: string, column: number): MathAtCursor | null {
  const spans = findMath(line);
  for (const { start, end, tex, display } of spans) {
    const width = display ? 2 : 1;
    const [from, to] = [start + width, end - width];
    if (from <= column && column <= to) return { from, to, tex, display };
    if (start < column && column < from) return null;
  }
  return openMath(line, column, spans);
}

/** A formula whose closing dollar is still to come. */
function openMath(line: string, column: number, spans: readonly MathSpan[]): MathAtCursor | null {
  const dollars = [...line.slice(0, column).matchAll(/\$\$|(?<!\\)\$/g)].filter(
    ([dollar]) => dollar === '$',
  );
  const at = dollars.at(-1)?.index;
  if (at === undefined || dollars.length % 2 === 0) return null;
  if (!/\S/.test(line[at + 1] ?? '')) return null;
  if (spans.some(({ start, end }) => start <= at && at < end)) return null;
  const rest = line.slice(at + 1);
  return { from: at + 1, to: line.length, tex: rest.split('$')[0]!, display: false };
}
