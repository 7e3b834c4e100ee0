// The universes that one can go to, sorted as people look for them.

export interface ListedUniverse {
  name: string;
  absPath: string;
  /** Milliseconds since the epoch, as `lastOpenedAt`. */
  addedAt?: number;
  lastOpenedAt?: number;
}

/** Those in the folder of the universes and those elsewhere, without the active one. */
export function groupUniverses<Universe extends ListedUniverse>(
  universes: readonly Universe[],
  activeRoot: string,
  universesDir: string,
): { inParent: Universe[]; elsewhere: Universe[] } {
  const others = universes.filter(({ absPath }) => !isSamePath(absPath, activeRoot));
  const isInParent = ({ absPath }: Universe) => isSamePath(parentOf(absPath), universesDir);
  const openedAt = ({ lastOpenedAt = 0 }: Universe) => lastOpenedAt;
  const usedAt = ({ lastOpenedAt, addedAt = 0 }: Universe) => lastOpenedAt ?? addedAt;
  return {
    inParent: others
      .filter(isInParent)
      .sort((a, b) => openedAt(b) - openedAt(a) || a.name.localeCompare(b.name)),
    elsewhere: others
      .filter((universe) => !isInParent(universe))
      .sort((a, b) => usedAt(b) - usedAt(a)),
  };
}

/** Separators at the end do not count; nothing is the same as no path. */
export function isSamePath(a: string, b: string): boolean {
  return a !== '' && withoutEnd(a) === withoutEnd(b);
}

export function parentOf(path: string): string {
  return withoutEnd(path).replace(/[/\\][^/\\]*$/, '');
}

function withoutEnd(path: string): string {
  return path.replace(/[/\\]+$/, '');
}
