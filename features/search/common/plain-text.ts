// Markdown as one line of plain words, for whoever reads for the meaning alone.

/** Markup is looked for in so many times the length wanted: hostile text must not hold anybody up. */
const READ_AHEAD = 16;

/** Cut to `most` UTF-16 units. */
export function plainText(text: string, most: number): string {
  return text
    .replace(/```[\s\S]*?```/g, ' ')
    .slice(0, most * READ_AHEAD)
    .replace(/`([^`\n]+)`/g, '$1')
    .replace(/^#{1,6}\s+/gm, '')
    .replace(/^>\s?/gm, '')
    .replace(/\[\[([^\]|]+?)(?:\\?\|([^\]]+))?\]\]/g, (_link, target: string, alias?: string) =>
      (alias ?? target).trim(),
    )
    .replace(/\[([^\]]+)\]\([^)]*\)/g, '$1')
    .replace(/[*_~]{1,3}([^*_~\n]+)[*_~]{1,3}/g, '$1')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, most)
    .trimEnd();
}
