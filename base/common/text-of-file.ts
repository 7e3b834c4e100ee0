// The text of a file, whichever program wrote it.

/** Older programs write accents in a way of their own: read as Unicode, none of them is left. */
export function readText(bytes: ArrayBuffer): string {
  const [first, second] = new Uint8Array(bytes);
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  const text = new TextDecoder().decode(bytes);
  const count = (letters: RegExp) => text.match(letters)?.length ?? 0;
  const isOlder = count(/\ufffd/g) > count(/[^\0-\x7f\ufffd]/g);
  return isOlder ? new TextDecoder('windows-1252').decode(bytes) : text;
}
