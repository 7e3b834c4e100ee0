// A note in the inbox, with the user's own words: they are written down as they stand.

import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import type { NoteRole } from '#vault/common/header/provenance.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import { joinPath } from '#vault/common/paths/entries.ts';
import { stampProvenance, withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import { ownNoteName } from '../common/file-name.ts';

type Vault = NonNullable<PageBridge['vault']>;

/**
 * Answers its path. The same words are one note, also when it was moved or renamed since; those that go on
 * from what is there, as after a try without a model, continue that note.
 */
export async function keepInInbox(title: string, text: string, role?: NoteRole): Promise<string> {
  const vault = getOrvane()?.vault;
  if (!vault) throw new Error('IPC unavailable');
  const folder = inboxFolder(await getVaultStructure());
  const name = ownNoteName(title);
  const path = joinPath(folder, name);
  // Words that look like a header stay words below one of the note's own.
  const note = text.startsWith('---') ? `---\n---\n${text}` : text;
  const words = text.trim();
  const read = async (path: string) => (await vault.readSafe?.(path).catch(() => null)) ?? '';
  const hash = contentHash(stampProvenance(path, note, ownContext(path, role)));
  const entries = Object.values(getNoteIndexManifest()?.entries ?? {});
  const alike = entries.filter((entry) => entry.hash === hash).map((entry) => entry.path);
  for (const known of [path, ...alike]) {
    if (withoutStamp(await read(known)).trim() === words) return known;
  }
  const earlier = await read(path);
  const begun = withoutStamp(earlier).trim();
  if (begun !== '' && words.startsWith(begun)) {
    const longer = earlier.trimEnd() + words.slice(begun.length);
    const context = ownContext(path, role);
    await vault.writeNote!(path, longer, context, { expectedContent: earlier });
    return path;
  }
  return createOwnNote(vault, folder, name, note, role);
}

/** Under the first name that is free; a note that is there is never written over. */
export async function createOwnNote(
  vault: Vault,
  folder: string,
  fileName: string,
  text: string,
  role?: NoteRole,
): Promise<string> {
  const vaultId = (await getOrvane()?.app?.info?.())?.vaultRoot;
  const name = fileName.replace(/\.md$/i, '');
  for (let number = 1; ; number++) {
    const path = joinPath(folder, `${name}${number === 1 ? '' : ` (${number})`}.md`);
    try {
      await vault.createNote!(path, text, ownContext(path, role), vaultId ? { vaultId } : null);
      return path;
    } catch (error) {
      if (extractIpcErrorCode(error) !== 'WRITE_TARGET_EXISTS') throw error;
    }
  }
}

function ownContext(path: string, role: NoteRole | undefined) {
  return buildWriteContext('user', 'ingest', [path], role && { role });
}
