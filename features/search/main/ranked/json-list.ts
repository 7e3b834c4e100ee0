// Finds the records of a long JSON list, so that each can be parsed by itself.

const [QUOTE, BACKSLASH] = [0x22, 0x5c] as const;
const [OPENERS, CLOSERS] = [
  [0x5b, 0x7b],
  [0x5d, 0x7d],
] as const;

/**
 * Where each record of list `name` stands, the last member of an object written without blanks;
 * undefined when it does not end with the object.
 */
export function lastList(bytes: Buffer, name: string): [number, number][] | undefined {
  const opening = `"${name}":[`;
  const start = bytes.indexOf(opening) + opening.length;
  const elements: [number, number][] = [];
  let [depth, from] = [0, start];
  for (let at = start; at < bytes.length; at++) {
    const byte = bytes[at]!;
    if (byte === QUOTE) at = endOfText(bytes, at);
    else if (byte === OPENERS[0] || byte === OPENERS[1]) {
      if (depth++ === 0) from = at;
    } else if (byte === CLOSERS[0] || byte === CLOSERS[1]) {
      if (depth === 0) return at === bytes.length - 2 ? elements : undefined;
      if (--depth === 0) elements.push([from, at + 1]);
    }
  }
  return undefined;
}

/** Where the quote stands that closes the one at `from`. */
function endOfText(bytes: Buffer, from: number): number {
  for (let at = bytes.indexOf(QUOTE, from + 1); at !== -1; at = bytes.indexOf(QUOTE, at + 1)) {
    let slashes = 0;
    while (bytes[at - 1 - slashes] === BACKSLASH) slashes++;
    if (slashes % 2 === 0) return at;
  }
  return bytes.length;
}
