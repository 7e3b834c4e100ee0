// Removes what writes and deletions left behind when they were killed.

import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { isAtomicTempName } from '#base/main/atomic-write.ts';
import { relJoin } from '../common/paths/vault-path.ts';

export interface SweepOptions {
  /** Younger files may still be in use. Defaults to ten minutes. */
  olderThanMs?: number;
  /** Defaults to the system's clock. */
  now?: number;
  /** Folders below `root` that are entered. Defaults to 32. */
  maxDepth?: number;
  /** Defaults to 250,000. */
  maxEntries?: number;
  isIgnoredDir?: (name: string, rel: string) => boolean;
}

export interface SweepResult {
  scanned: number;
  removed: number;
  failed: number;
  /** True when `maxEntries` ended the sweep. */
  truncated: boolean;
}

const NEVER_ENTERED = new Set(['.git', '.Trash', 'node_modules']);

/** Never rejects: what cannot be read or removed stays. */
export async function sweepOrphanTempFiles(
  root: string,
  {
    olderThanMs = 10 * 60_000,
    now = Date.now(),
    maxDepth = 32,
    maxEntries = 250_000,
    isIgnoredDir = () => false,
  }: SweepOptions = {},
): Promise<SweepResult> {
  const result = { scanned: 0, removed: 0, failed: 0, truncated: false };
  const folders = [{ rel: '', depth: 0 }];
  for (let folder = folders.pop(); folder; folder = folders.pop()) {
    const { rel: parent, depth } = folder;
    const entries = await readdir(join(root, parent), { withFileTypes: true }).catch(() => []);
    for (const entry of entries) {
      if (result.scanned >= maxEntries) return { ...result, truncated: true };
      result.scanned++;
      const rel = relJoin(parent, entry.name);
      const isLeftover = isAtomicTempName(entry.name);
      if (entry.isDirectory() && !isLeftover) {
        const isEntered = !NEVER_ENTERED.has(entry.name) && !isIgnoredDir(entry.name, rel);
        if (isEntered && depth < maxDepth) folders.push({ rel, depth: depth + 1 });
      } else if (isLeftover && !entry.isSymbolicLink()) {
        try {
          const path = join(root, rel);
          if (now - (await stat(path)).mtimeMs < olderThanMs) continue;
          await rm(path, { recursive: true, force: true });
          result.removed++;
        } catch {
          result.failed++;
        }
      }
    }
  }
  return result;
}
