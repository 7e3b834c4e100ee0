// Numbers that look random and are the same on every start: the sky does not change overnight.

/** From 0 to 1; each `kind` gives independent ones. */
export function scatter(i: number, kind: number): number {
  const value = Math.sin(i * 12.9898 + kind * 78.233) * 43758.5453;
  return value - Math.floor(value);
}
