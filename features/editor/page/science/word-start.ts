// Names found by the beginning of a word.

/** Whether a name, or one of its words, begins with `query`. Both are folded. */
export function hasWordFrom(name: string, query: string): boolean {
  return name.startsWith(query) || name.split(/[\s’'-]/).some((word) => word.startsWith(query));
}
