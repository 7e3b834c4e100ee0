// Finding words however they are accented.

export function foldSearchText(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();
}

/** Whether a name, or one of its words, begins with `query`. Both are folded. */
export function hasWordFrom(name: string, query: string): boolean {
  return name.startsWith(query) || name.split(/[\s’'-]/).some((word) => word.startsWith(query));
}
