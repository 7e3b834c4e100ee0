// A folder of the vault in which the assistant keeps text files, under names of one fixed form.

import type { Dirent } from 'node:fs';
import { readdir, readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { codeOf } from '#vault/common/registry/refusals.ts';
import { refusingTaken } from '#vault/main/channels/checks.ts';
import { currentWriteContext } from '#vault/main/registry/call-context.ts';
import type { WriteChoices } from '#vault/main/registry/contents.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath, VaultPathError } from '#vault/main/safe-path.ts';

export interface ShelvedFile {
  name: string;
  /** On the disk. */
  path: string;
  /** 0, as the size, when the file is gone by now. */
  mtime: number;
  bytes: number;
}

/** Changes are made in the name of the call that is being served. */
export function createShelf(root: string, folder: string, form: RegExp) {
  /** Names come from pages: one of another form is refused before the disk is asked. */
  function pathOf(name: string): string {
    if (!form.test(name)) throw new VaultPathError('PATH_DENIED', 'name refused');
    return `${folder}/${name}`;
  }

  /** None before anything was kept. */
  async function entries(): Promise<Dirent[]> {
    try {
      return await readdir(safeVaultPath(root, folder), { withFileTypes: true });
    } catch (error) {
      if (codeOf(error) !== 'ENOENT') throw error;
      return [];
    }
  }

  async function measure(entry: Dirent): Promise<ShelvedFile[]> {
    const { name, parentPath } = entry;
    if (entry.isFIFO()) return []; // its reader would wait for ever
    try {
      // Only a link can lead elsewhere: thousands of others need no question each.
      const isLink = entry.isSymbolicLink();
      const path = isLink ? safeVaultPath(root, `${folder}/${name}`) : join(parentPath, name);
      const found = await stat(path).catch(() => undefined);
      return [{ name, path, mtime: found?.mtimeMs ?? 0, bytes: found?.size ?? 0 }];
    } catch {
      return []; // a link that leads out of the vault
    }
  }

  return {
    pathOf,
    /** The last changed first. */
    async list(isListed: (name: string) => boolean): Promise<ShelvedFile[]> {
      const listed = (await entries()).filter(({ name }) => isListed(name));
      const files = await Promise.all(listed.map(measure));
      return files.flat().sort((a, b) => b.mtime - a.mtime || a.name.localeCompare(b.name));
    },
    has: async (name: string): Promise<boolean> =>
      (await entries()).some((entry) => entry.name === name),
    /** Undefined when it cannot be read, whatever the reason. */
    async open(name: string): Promise<string | undefined> {
      try {
        return await readFile(safeVaultPath(root, pathOf(name)), 'utf8');
      } catch {
        return undefined;
      }
    },
    /** Answers the id of the change, for its undo. */
    async write(name: string, text: string, choices: WriteChoices = {}): Promise<string> {
      const writing = getWriteRegistry(root).write(
        pathOf(name),
        text,
        currentWriteContext(),
        choices,
      );
      return (await refusingTaken(writing)).id;
    },
    async rename(from: string, to: string): Promise<void> {
      await getWriteRegistry(root).rename(pathOf(from), pathOf(to), currentWriteContext());
    },
    /** Not to the system's trash: the write history can bring it back. */
    async remove(name: string): Promise<void> {
      await getWriteRegistry(root).remove(pathOf(name), currentWriteContext(), false);
    },
  };
}
