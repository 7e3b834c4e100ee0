// The marks before a line's text: those of lists, tasks, quotes and headings.

const MARKS = /^[ \t]*(?:>[ \t]?)*(?:(?:[-*+]|\d+[.)])[ \t]+(?:\[[ xX]\][ \t]+)?|#{1,6}[ \t]+)?/;

/** Where the text begins. */
export function textColumn(line: string): number {
  return MARKS.exec(line)![0].length;
}
