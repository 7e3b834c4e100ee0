// The text of a file, whichever program wrote it.

/** Older programs write accents in a way of their own: read as Unicode, hardly any of them is left. */
export function readText(file: ArrayBuffer | Uint8Array): string {
  const bytes = file instanceof Uint8Array ? file : new Uint8Array(file);
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    // an older encoding, or a damaged file
  }
  const text = new TextDecoder().decode(bytes);
  const beyondPlain = text.replace(/[\0-\x7f]+/g, '');
  const isOlder = beyondPlain.replaceAll('\ufffd', '').length < beyondPlain.length / 2;
  if (!isOlder) return text;
  const named = decodeAs(charsetIn(bytes), bytes);
  return named === text ? new TextDecoder('windows-1252').decode(bytes) : named;
}

/** As UTF-8 when the charset is not named, or unknown here. */
export function decodeAs(charset: string | undefined, bytes: Uint8Array): string {
  try {
    return new TextDecoder(charset).decode(bytes);
  } catch {
    return new TextDecoder().decode(bytes);
  }
}

/** A page names it among its first letters; one that can be read there is not in UTF-16. */
export function charsetIn(bytes: Uint8Array): string | undefined {
  const start = new TextDecoder('latin1').decode(bytes.subarray(0, 4096));
  const [, charset = ''] =
    /<meta\s[^>]*?charset\s*=\s*["']?([^"'\s;/>]+)/i.exec(start) ??
    /^\s*<\?xml\s[^>]*?encoding\s*=\s*["']([^"']+)/i.exec(start) ??
    [];
  return charset === '' || /^utf-16/i.test(charset) ? undefined : charset;
}
