// Folder and note names without what people put before them to sort or mark them.

/** The name without a leading run of emoji and the blanks after it. */
export function stripLeadingEmoji(name: string): string {
  return name.replace(/^(?:[\p{Emoji_Presentation}\p{Extended_Pictographic}]\ufe0f?)+\s*/u, '');
}

/**
 * The name without its emoji and order number: "🗂️ 02. Projects" is "Projects". May be empty. Years and
 * dates belong to a name, and so does "12-3"; the long number that some programs put before it does not.
 */
export function stripFolderPrefix(name: string): string {
  return stripLeadingEmoji(name)
    .replace(/^(?:\d{1,3}|\d{10,})[.\s_—–-]+(?!\d)/, '')
    .trim();
}

/** To tell what a folder is for, whenever that was: "2024-2025 Projects" are "Projects". */
export function stripNumbers(name: string): string {
  return stripLeadingEmoji(name)
    .replace(/^(?:\d+[.\s_—–-]+)+/, '')
    .trim();
}
