// Folder and note names without what people put before them to sort or mark them.

/** The name without a leading run of emoji and the blanks after it. */
export function stripLeadingEmoji(name: string): string {
  return name.replace(/^(?:[\p{Emoji_Presentation}\p{Extended_Pictographic}]\ufe0f?)+\s*/u, '');
}

/** The name without its emoji and order number: "🗂️ 02. Projects" is "Projects". May be empty. */
export function stripFolderPrefix(name: string): string {
  return stripLeadingEmoji(name)
    .replace(/^\d+[.\s_-]+/, '')
    .trim();
}
