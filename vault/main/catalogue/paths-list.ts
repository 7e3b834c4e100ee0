// Lists of paths: as one text, threads hand them over faster.

/** No file name holds a NUL. */
export function joinPaths(paths: readonly string[]): string {
  return paths.join('\0');
}

export function splitPaths(list: string): string[] {
  return list === '' ? [] : list.split('\0');
}

export function isSameList(a: readonly string[], b: readonly string[]): boolean {
  return a.length === b.length && a.every((path, index) => path === b[index]);
}
