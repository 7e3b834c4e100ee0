// White space as `\s` has it, for loops over every character of a long text.

export function isWhiteSpace(code: number): boolean {
  if (code <= 32) return code === 32 || (code >= 9 && code <= 13);
  return code === 160 || (code >= 0x1680 && /\s/.test(String.fromCharCode(code)));
}

/** Length of the text once its ends are trimmed and each run of white space is one blank. */
export function squeezedLength(text: string): number {
  let length = 0;
  let isAfterBlank = true;
  for (let index = 0; index < text.length; index++) {
    const isBlank = isWhiteSpace(text.charCodeAt(index));
    if (!isBlank || !isAfterBlank) length++;
    isAfterBlank = isBlank;
  }
  return isAfterBlank && length > 0 ? length - 1 : length;
}

/** Runs of anything but white space. A loop: this sees every character of the vault. */
export function countWords(text: string): number {
  let words = 0;
  let inWord = false;
  for (let index = 0; index < text.length; index++) {
    const isBlank = isWhiteSpace(text.charCodeAt(index));
    if (inWord === isBlank) {
      inWord = !isBlank;
      if (inWord) words++;
    }
  }
  return words;
}
