// A note in the inbox, with the user's own words: they are written down as they stand.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { joinPath } from '#vault/common/paths/entries.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import { ownNoteName } from '../common/file-name.ts';

type Vault = NonNullable<PageBridge['vault']>;

/** Answers its path. The same words under the same title are one note. */
export async function keepInInbox(title: string, text: string): Promise<string> {
  const vault = getOrvane()?.vault;
  if (!vault) throw new Error('IPC unavailable');
  const folder = inboxFolder(await getVaultStructure());
  const name = ownNoteName(title);
  const known = await vault.readSafe?.(joinPath(folder, name));
  const isKept = known && withoutStamp(known).trim() === text.trim();
  return isKept ? joinPath(folder, name) : createOwnNote(vault, folder, name, text);
}

/** Under the first name that is free; a note that is there is never written over. */
export async function createOwnNote(
  vault: Vault,
  folder: string,
  fileName: string,
  text: string,
): Promise<string> {
  const vaultId = (await getOrvane()?.app?.info?.())?.vaultRoot;
  const name = fileName.replace(/\.md$/i, '');
  for (let number = 1; ; number++) {
    const path = joinPath(folder, `${name}${number === 1 ? '' : ` (${number})`}.md`);
    const context = buildWriteContext('user', 'ingest', [path]);
    try {
      await vault.createNote!(path, text, context, vaultId ? { vaultId } : null);
      return path;
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'WRITE_TARGET_EXISTS') throw error;
    }
  }
}
