// The lines of a note, with where they stand in it.

export interface Line {
  start: number;
  /** Before its line break. */
  end: number;
  /** Where the next line starts; beyond the text after the last one. */
  next: number;
}

/** A text that ends with a line break has an empty last line. */
export function* iterateLines(text: string, from = 0): Generator<Line, void, undefined> {
  for (let start = from; start <= text.length; ) {
    const line = lineFrom(text, start);
    yield line;
    start = line.next;
  }
}

export function lineAt(text: string, offset: number): Line {
  const at = Math.max(0, Math.min(offset, text.length));
  return lineFrom(text, at === 0 ? 0 : text.lastIndexOf('\n', at - 1) + 1);
}

export function lineAbove(text: string, line: Line): Line | undefined {
  return line.start === 0 ? undefined : lineAt(text, line.start - 1);
}

export function lineBelow(text: string, line: Line): Line | undefined {
  return line.next > text.length ? undefined : lineFrom(text, line.next);
}

export function textOf(text: string, { start, end }: Line): string {
  return text.slice(start, end);
}

export function isBlank(text: string): boolean {
  return text.trim() === '';
}

/** As the text has them. */
export function lineBreakOf(text: string): '\n' | '\r\n' {
  return text.includes('\r\n') ? '\r\n' : '\n';
}

function lineFrom(text: string, start: number): Line {
  const lineBreak = text.indexOf('\n', start);
  if (lineBreak === -1) return { start, end: text.length, next: text.length + 1 };
  const end = lineBreak > start && text[lineBreak - 1] === '\r' ? lineBreak - 1 : lineBreak;
  return { start, end, next: lineBreak + 1 };
}
