// Folder and note names without what people put before them to sort or mark them.

/**
 * The name without a leading run of emoji and the blanks after it. With `keepsSelector` the
 * invisible sign that asks for a coloured emoji ends the run, and stays.
 */
export function stripLeadingEmoji(name: string, keepsSelector = false): string {
  const run = keepsSelector
    ? /^[\p{Emoji_Presentation}\p{Extended_Pictographic}]+\s*/u
    : /^(?:[\p{Emoji_Presentation}\p{Extended_Pictographic}]\ufe0f?)+\s*/u;
  return name.replace(run, '');
}

/** The name without its emoji and order number: "🗂️ 02. Projects" is "Projects". May be empty. */
export function stripFolderPrefix(name: string, keepsSelector = false): string {
  return stripLeadingEmoji(name, keepsSelector)
    .replace(/^\d+[.\s_-]+/, '')
    .trim();
}
