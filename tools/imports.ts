// What a module names: other modules, what its threads and workers are to load, and packages.

/** As they are written. What a comment names counts too. */
export function importsOf(code: string): string[] {
  const names = code.matchAll(/(?:\bfrom|\bimport|\bimport\(|\bnew URL\()\s*'([^'\s]+)'/g);
  return [...names].map(([, name = '']) => name);
}
