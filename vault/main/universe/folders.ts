// Lays down the folders that a new universe begins with, through its write registry.

import { resolve, sep } from 'node:path';
import { toIpcError } from '#base/main/ipc/errors.ts';
import type { WriteContext } from '../../common/registry/write-context.ts';
import { currentWriteContext } from '../registry/call-context.ts';

const MAX_FOLDERS = 40;

export interface MaterializedFolders {
  /** Created, or there already. */
  createdFolders: string[];
  failed: { folder: string; reason: string }[];
}

/** One bad entry never stops the others. `scope` names the channel in the log. */
export async function materializeFolders(
  registry: { mkdir(path: string, context: WriteContext): Promise<unknown> },
  root: string,
  folders: readonly unknown[],
  scope: string,
  context = currentWriteContext(),
): Promise<MaterializedFolders> {
  const done: MaterializedFolders = { createdFolders: [], failed: [] };
  for (const entry of folders.slice(0, MAX_FOLDERS)) {
    const refusal = refuseFolder(entry, root);
    if (refusal) {
      done.failed.push(refusal);
      continue;
    }
    const folder = String(entry).trim();
    try {
      await registry.mkdir(folder, context);
      done.createdFolders.push(folder);
    } catch (error) {
      done.failed.push({ folder, reason: toIpcError(error, scope).code });
    }
  }
  return done;
}

function refuseFolder(
  entry: unknown,
  root: string,
): { folder: string; reason: string } | undefined {
  if (typeof entry !== 'string') return { folder: String(entry), reason: 'not a string' };
  const folder = entry.trim();
  if (folder === '' || folder.length > 200) {
    return { folder: entry, reason: 'empty or > 200 chars' };
  }
  if (/^(?:[/\\]|[a-z]:)/i.test(folder)) return { folder, reason: 'absolute path not allowed' };
  if (folder.split(/[/\\]+/).some((part) => part === '.' || part === '..')) {
    return { folder, reason: 'traversal segment denied' };
  }
  const base = resolve(root);
  const path = resolve(base, folder);
  const isInside = path === base || path.startsWith(base.endsWith(sep) ? base : base + sep);
  return isInside ? undefined : { folder, reason: 'escapes root' };
}
