// What a walk under the vault's ignore rules would reach, told from a path alone.

import { createPacer } from '#base/main/slices.ts';
import type { IsPathIgnored } from '../universe/ignore-filters.ts';
import type { VaultListing } from './catalogue.ts';
import type { CataloguedNote } from './catalogued-note.ts';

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

/** The notes of a listing that the rule lets through, worked out once for each listing. */
export function createVisibleNotes(isPathIgnored: IsPathIgnored) {
  const isVisible = createVisibilityRule(isPathIgnored);
  const known = new WeakMap<VaultListing, Promise<readonly CataloguedNote[]>>();

  async function pick({ notes }: VaultListing): Promise<readonly CataloguedNote[]> {
    const pacer = createPacer();
    const visible: CataloguedNote[] = [];
    for (const note of notes) {
      if (isVisible(note.path)) visible.push(note);
      if (pacer.isDue()) await pacer.rest();
    }
    return visible;
  }

  return (listing: VaultListing): Promise<readonly CataloguedNote[]> => {
    const picked = known.get(listing) ?? pick(listing);
    known.set(listing, picked);
    return picked;
  };
}
