// Short texts as sets of words, to tell how much two of them have in common.

/** Lower-case words of four letters or more. An accent at either end of a word is cut off. */
function textWords(text: string): string[] {
  return text.toLowerCase().match(/\b[a-z0-9à-ÿ]{4,}\b/g) ?? [];
}

export function tokenSet(text: string, extra: readonly string[] = []): Set<string> {
  return new Set([...textWords(text), ...extra]);
}

/** From 0 to nearly 1. */
export function tokenOverlap(a: ReadonlySet<string>, b: ReadonlySet<string>): number {
  let shared = 0;
  for (const token of a) if (b.has(token)) shared++;
  return shared / (a.size + b.size - shared + 0.1);
}
