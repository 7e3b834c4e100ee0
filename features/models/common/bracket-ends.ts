// Which brackets belong together in a text that may be JSON, with anything around it.

const CLOSERS: Readonly<Record<string, string>> = { '{': '}', '[': ']' };

/**
 * Where the bracket that opens at a place is closed again; -1 if it never is. Strings are skipped,
 * as seen from that bracket. One look serves all brackets inside: a reply may hold thousands.
 */
export function createBracketEnds(text: string): (from: number) => number {
  const ends = new Map<number, number>();

  function lookFrom(from: number): void {
    const signs = /"[^"\\]*(?:\\.[^"\\]*)*"?|[{}[\]]/gs;
    signs.lastIndex = from;
    const open: { at: number; closer: string }[] = [];
    for (let sign = signs.exec(text); sign; sign = signs.exec(text)) {
      const closer = CLOSERS[sign[0]];
      if (closer) open.push({ at: sign.index, closer });
      else if (sign[0] === open.at(-1)?.closer) ends.set(open.pop()!.at, sign.index);
      else if (!sign[0].startsWith('"')) break; // the wrong one
      if (open.length === 0) return;
    }
    for (const { at } of open) ends.set(at, -1);
  }

  return (from) => {
    if (!ends.has(from)) lookFrom(from);
    return ends.get(from) ?? -1;
  };
}
