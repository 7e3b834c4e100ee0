// Disks count a name's bytes, not its letters: an accented letter takes two, a Chinese one three.

/** The beginning of `text` that takes at most so many bytes in UTF-8. No character is cut in two. */
export function cutToBytes(text: string, most: number): string {
  return text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(most)).read);
}
