// What a vault holds at this moment: its notes with their size and time, and the paths of all else.

import { realpathSync, statSync } from 'node:fs';
import { isMissingPath } from '../ipc/errors.ts';
import { createIgnoreRule } from '../universe/ignore-filters.ts';
import { joinPaths } from './paths-list.ts';
import { isInside } from './safe-path.ts';
import { walkFolder } from './walk.ts';

/** Column by column, in the order of the folders: it crosses to the main process as it is. */
export interface FoundFiles {
  /** Parted by NUL, as all lists of paths here. */
  notes: string;
  /** Milliseconds since the epoch, with their fraction; -1 where the disk would not say it now. */
  mtimes: Float64Array;
  sizes: Float64Array;
  /** 1 for a link to a note elsewhere in the vault. */
  links: Uint8Array;
  /** Every regular file that is no note. */
  files: string;
  /** Folders that could not be read, though they are there; '' is the vault itself. */
  unlistable: string[];
  /** When the look began. */
  since: number;
}

/** What no scan enters, whatever the user's own filters say. */
const isHidden = createIgnoreRule([]);

export function listVault(root: string): FoundFiles {
  const since = Date.now();
  const notes: FoundNote[] = [];
  const files: string[] = [];
  const unlistable: string[] = [];
  const entries = walkFolder(root, {
    enters: ({ name, path }) => !isHidden(name, path),
    onUnlistable(path, error) {
      if (path === '' || !isMissingPath(error)) unlistable.push(path);
    },
  });
  for (const { path, name, type } of entries) {
    if (isHidden(name, path)) continue;
    if (/\.md$/i.test(name) && (type.isFile() || type.isSymbolicLink())) {
      const note = findNote(root, path, type.isSymbolicLink());
      if (note) notes.push(note);
    } else if (type.isFile()) {
      files.push(path);
    }
  }
  return {
    notes: joinPaths(notes.map(({ path }) => path)),
    mtimes: Float64Array.from(notes, ({ mtime }) => mtime),
    sizes: Float64Array.from(notes, ({ size }) => size),
    links: Uint8Array.from(notes, ({ isLink }) => Number(isLink)),
    files: joinPaths(files),
    unlistable,
    since,
  };
}

/** True when nothing was added, changed, moved or removed between two looks. */
export function isSameFind(a: FoundFiles, b: FoundFiles): boolean {
  const isEqual = (a: Float64Array, b: Float64Array) =>
    a.length === b.length && a.every((value, index) => value === b[index]);
  return (
    a.notes === b.notes &&
    a.files === b.files &&
    isEqual(a.mtimes, b.mtimes) &&
    isEqual(a.sizes, b.sizes) &&
    a.links.join('') === b.links.join('') &&
    joinPaths(a.unlistable) === joinPaths(b.unlistable)
  );
}

interface FoundNote {
  path: string;
  mtime: number;
  size: number;
  isLink: boolean;
}

/** A link counts as the note it leads to, as long as that lies in the vault. */
function findNote(root: string, path: string, isLink: boolean): FoundNote | undefined {
  const file = `${root}/${path}`;
  try {
    if (isLink && !isInside(realpathSync.native(root), realpathSync.native(file))) return undefined;
    const stats = statSync(file);
    return stats.isFile() ? { path, mtime: stats.mtimeMs, size: stats.size, isLink } : undefined;
  } catch (error) {
    return isLink || isMissingPath(error) ? undefined : { path, mtime: -1, size: 0, isLink };
  }
}
