// The end of a stretch in bold, italics or code, where one has just written it.

/**
 * Whether the cursor stands right before the marks that close what it wrote. The command that began it
 * then ends it: selected, the text would give way to the next letter.
 */
export function isBeforeClosingMark(before: string, after: string, mark: string): boolean {
  const opening = before.lastIndexOf(mark);
  if (opening === -1 || !after.startsWith(mark)) return false;
  const isOpening = !/[\p{L}\p{N}]/u.test(before[opening - 1] ?? '');
  return isOpening && /^\S/.test(before.slice(opening + mark.length));
}
