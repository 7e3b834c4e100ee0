// The one walk through a folder and all below it. It waits for the disk: only the worker walks.

import { type Dirent, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { relJoin } from '../../common/paths/vault-path.ts';

export interface WalkedEntry {
  /** Relative to where the walk began, with `/` between folders. */
  path: string;
  name: string;
  /** 1 for what lies directly in the folder where the walk began. */
  depth: number;
  /** What the listing says: a link is a link, whatever it leads to. */
  type: Dirent;
}

export interface WalkRules {
  /** False keeps the walk out of a folder it has just met. Links are never entered. */
  enters?: (folder: WalkedEntry) => boolean;
  /** A folder that cannot be listed counts as empty, unless this throws. */
  onUnlistable?: (path: string, error: unknown) => void;
  /** Of the entries of one folder. Defaults to that of the file system. */
  order?: (a: Dirent, b: Dirent) => number;
}

/** Depth first; a folder comes before what it holds. */
export function* walkFolder(
  root: string,
  { enters = () => true, onUnlistable = () => {}, order }: WalkRules = {},
): Generator<WalkedEntry, void, undefined> {
  function list(path: string): Dirent[] {
    try {
      const entries = readdirSync(join(root, path), { withFileTypes: true });
      if (order) entries.sort(order);
      return entries.reverse();
    } catch (error) {
      onUnlistable(path, error);
      return [];
    }
  }
  const open = [{ path: '', left: list('') }];
  for (let folder = open.at(-1); folder; folder = open.at(-1)) {
    const type = folder.left.pop();
    if (type === undefined) {
      open.pop();
      continue;
    }
    const path = relJoin(folder.path, type.name);
    const entry = { path, name: type.name, depth: open.length, type };
    yield entry;
    if (type.isDirectory() && enters(entry)) open.push({ path, left: list(path) });
  }
}
