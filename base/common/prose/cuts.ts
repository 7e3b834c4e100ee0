// Shorter texts. Lengths count UTF-16 units, and no character is ever cut in two: half an emoji
// damages a file, and some services refuse it.

export function cutText(text: string, most: number): string {
  const cut = text.slice(0, most);
  return cut.length < text.length && /[\uD800-\uDBFF]$/.test(cut) ? cut.slice(0, -1) : cut;
}

export function oneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}

/** On one line, with "…" where something is missing. */
export function clipText(text: string, most: number): string {
  const line = oneLine(text);
  return line.length <= most ? line : `${cutText(line, most - 1).trimEnd()}…`;
}

/** Ends with a whole word, unless the first one is too long already. */
export function cutAtWord(text: string, most: number): string {
  if (text.length <= most) return text;
  let end = most;
  while (end > 0 && !/\s/.test(text[end]!)) end--;
  return cutText(text, end || most).replace(/[\s,;:([–—-]+$/, '');
}
