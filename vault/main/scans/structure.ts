// Looks at a folder before anything is done with it: its shape, or all that a copy would take.

import { statSync } from 'node:fs';
import { join } from 'node:path';
import type { FolderStructure } from '#contract/channels/universe.ts';
import { isMd } from '../../common/paths/entries.ts';
import { fail } from '../../common/registry/refusals.ts';
import { type WalkedEntry, walkFolder } from '../catalogue/walk.ts';

export interface InspectLimits {
  /** Entries looked at. Defaults to 20,000. */
  maxEntries?: number;
  /** Levels of folders. Defaults to 8. */
  maxDepth?: number;
}

/** Never throws: a folder that is none, or cannot be seen, has no shape. */
export function inspectStructure(
  root: string,
  { maxEntries = 20_000, maxDepth = 8 }: InspectLimits = {},
): FolderStructure {
  const exists = isFolder(root);
  const folders = new Map<string, number>();
  let [entries, rootNotes, totalNotes, truncated] = [0, 0, 0, false];
  const isSkipped = ({ name }: WalkedEntry) => name.startsWith('.') || name === 'node_modules';
  const enters = (folder: WalkedEntry) => {
    if (isSkipped(folder)) return false;
    if (folder.depth >= maxDepth) truncated = true;
    return !truncated;
  };
  for (const entry of exists ? walkFolder(root, { enters }) : []) {
    if (++entries > maxEntries) {
      truncated = true;
      break;
    }
    if (isSkipped(entry)) continue;
    const { path, name, depth, type } = entry;
    if (type.isDirectory() && depth <= 2) folders.set(path, folders.get(path) ?? 0);
    if (!type.isFile() || !isMd(name)) continue;
    totalNotes++;
    if (depth === 1) rootNotes++;
    const parents = path.split('/').slice(0, -1);
    for (const level of [1, 2].slice(0, parents.length)) {
      const folder = parents.slice(0, level).join('/');
      folders.set(folder, (folders.get(folder) ?? 0) + 1);
    }
  }
  const counted = Array.from(folders, ([path, notes]) => ({ path, notes }));
  return { exists, folders: counted, rootNotes, totalNotes, truncated };
}

const MOST_COPIED_FILES = 2000;
const MOST_COPIED_BYTES = 200 * 1024 * 1024;

/** Paths relative to the copied folder; each folder comes before what it holds. */
export interface CopyPlan {
  folders: string[];
  files: string[];
}

/** Throws where the copy could not be whole or could not be undone: then nothing has been written. */
export function planCopy(root: string): CopyPlan {
  const plan: CopyPlan = { folders: [], files: [] };
  let bytes = 0;
  const onUnlistable = (_path: string, error: unknown) => {
    throw error;
  };
  for (const { path, type } of walkFolder(root, { onUnlistable })) {
    if (type.isSymbolicLink()) fail('UNSUPPORTED_WRITE_TARGET');
    if (path.split('/').some((name) => name.startsWith('.'))) continue; // macOS leaves some everywhere
    if (type.isDirectory()) plan.folders.push(path);
    if (!type.isFile()) continue;
    plan.files.push(path);
    bytes += statSync(join(root, path)).size;
    if (plan.files.length > MOST_COPIED_FILES || bytes > MOST_COPIED_BYTES) fail('UNDO_TOO_LARGE');
  }
  return plan;
}

function isFolder(path: string): boolean {
  try {
    return statSync(path).isDirectory();
  } catch {
    return false;
  }
}
