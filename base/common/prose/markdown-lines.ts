// The lines and headings of a Markdown text. What stands in a code block is no heading.

export interface MarkdownLine {
  start: number;
  /** Before the line break. */
  end: number;
  text: string;
  /** True for fences too. A fence that is never closed goes on to the end. */
  isCode: boolean;
}

export interface MarkdownHeading {
  start: number;
  end: number;
  /** From 1 to 6. */
  level: number;
  title: string;
}

export function* markdownLines(text: string, from = 0): Generator<MarkdownLine> {
  let fence: string | undefined;
  for (let start = from; ; ) {
    const lineBreak = text.indexOf('\n', start);
    const end = lineBreak === -1 ? text.length : lineBreak;
    const line = text.slice(start, end);
    const opening = fence === undefined ? openingFence(line) : undefined;
    yield { start, end, text: line, isCode: (fence ?? opening) !== undefined };
    if (fence === undefined) fence = opening;
    else if (/^ {0,3}(`+|~+)\s*$/.exec(line)?.[1]?.startsWith(fence)) fence = undefined;
    if (lineBreak === -1) return;
    start = lineBreak + 1;
  }
}

export function markdownHeadings(text: string, from = 0): MarkdownHeading[] {
  return [...markdownLines(text, from)].flatMap(({ start, end, text, isCode }) => {
    const heading = isCode ? undefined : readHeading(text);
    return heading ? [{ start, end, ...heading }] : [];
  });
}

/** The heading that a line is, without the hashes around it. */
export function readHeading(line: string): { level: number; title: string } | undefined {
  const [, hashes, text] = /^ {0,3}(#{1,6})[ \t]+(\S.*)$/.exec(line.trimEnd()) ?? [];
  if (hashes === undefined || text === undefined) return undefined;
  return { level: hashes.length, title: text.replace(/(?<=^|[ \t])#+$/, '').trimEnd() };
}

function openingFence(line: string): string | undefined {
  return /^ {0,3}(`{3,}(?=[^`]*$)|~{3,})/.exec(line)?.[1];
}
