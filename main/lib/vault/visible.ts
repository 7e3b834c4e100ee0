// What a walk under the vault's ignore rules would reach, told from a path alone.

import type { IsPathIgnored } from '../universe/ignore-filters.ts';

/** False for what is ignored itself or lies in an ignored folder. Remembers the folders it met. */
export function createVisibilityRule(isPathIgnored: IsPathIgnored): (path: string) => boolean {
  const folders = new Map([['', true]]);
  function isFolderVisible(folder: string): boolean {
    const known = folders.get(folder);
    if (known !== undefined) return known;
    const isVisible = isReached(folder);
    folders.set(folder, isVisible);
    return isVisible;
  }
  function isReached(path: string): boolean {
    const slash = path.lastIndexOf('/');
    return (
      isFolderVisible(path.slice(0, Math.max(slash, 0))) &&
      !isPathIgnored(path.slice(slash + 1), path)
    );
  }
  return isReached;
}
