// Many paths as one text, which threads hand over faster than a list.

/** No file name holds a NUL. */
export function joinPaths(paths: readonly string[]): string {
  return paths.join('\0');
}

export function splitPaths(list: string): string[] {
  return list === '' ? [] : list.split('\0');
}
