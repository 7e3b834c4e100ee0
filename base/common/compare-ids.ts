// The order of ids, paths and keys: the same on every machine, whatever its language.

export function compareIds(a: string, b: string): number {
  return a < b ? -1 : Number(a > b);
}
