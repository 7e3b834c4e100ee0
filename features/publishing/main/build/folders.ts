// Folders that must have nothing to do with each other.

import { comparablePath, isStrictlyWithin } from '#vault/main/universe/paths.ts';

/** Whether one of two real paths is the other, or lies in it. */
export function doOverlap(a: string, b: string): boolean {
  const [one, other] = [comparablePath(a), comparablePath(b)];
  return one === other || isStrictlyWithin(one, other) || isStrictlyWithin(other, one);
}
