// The sub-folders of a domain, and how many notes a group needs to stand for itself.

/** The folder of each note below those that all notes share; empty for a note right in them. */
export function subFolders(ids: readonly string[]): Map<string, string> {
  const folders = ids.map((id) => id.split('/').slice(0, -1));
  const first = folders[0] ?? [];
  let shared = 0;
  while (shared < first.length && folders.every((path) => path[shared] === first[shared])) shared++;
  return new Map(ids.map((id, i) => [id, folders[i]![shared] ?? '']));
}

/** `fine` divides into many groups, `coarse` into a few. */
export type Grain = 'coarse' | 'fine';

export function leastGroupSize(notes: number, grain: Grain): number {
  return grain === 'fine'
    ? Math.max(5, Math.round(0.6 * Math.sqrt(notes)))
    : Math.max(3, Math.ceil(notes / 10));
}

export function countSignificantFolders(
  folderOf: ReadonlyMap<string, string>,
  grain: Grain = 'coarse',
): number {
  const groups = Map.groupBy(folderOf.values(), (folder) => folder);
  const least = leastGroupSize(folderOf.size, grain);
  return [...groups.values()].filter(({ length }) => length >= least).length;
}
