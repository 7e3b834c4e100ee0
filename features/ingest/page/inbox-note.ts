// A note in the inbox, with the user's own words: they are written down as they stand.

import { cutText } from '#base/common/prose/cuts.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import type { NoteRole } from '#vault/common/header/provenance.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';
import { joinPath } from '#vault/common/paths/entries.ts';
import { stampProvenance } from '#vault/common/registry/provenance-stamp.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { createInFreePlace } from '#vault/page/made-notes.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import { ownNoteName } from '../common/file-name.ts';
import { type HeldWords, noteWithWords } from '../common/own-words.ts';

type Vault = NonNullable<PageBridge['vault']>;

const SOUGHT_CHARS = 500;

export interface OwnWords {
  role?: NoteRole | undefined;
  /** How an earlier try had this text: its note goes on with the text as it is now. */
  former?: string | undefined;
}

/** Answers its path. The same words are one note, also when it was moved or renamed since. */
export async function keepInInbox(
  title: string,
  text: string,
  { role, former }: OwnWords = {},
): Promise<string> {
  const vault = getOrvane()?.vault;
  if (!vault) throw new Error('IPC unavailable');
  const folder = inboxFolder(await getVaultStructure());
  const name = ownNoteName(title);
  const path = joinPath(folder, name);
  // Words that look like a header stay words below one of the note's own.
  const note = text.startsWith('---') ? `---\n---\n${text}` : text;
  const hash = contentHash(stampProvenance(path, note, ownContext(path, role)));
  const known = await readNotes(vault, [path, ...(await placesOf(vault, hash, former || text))]);
  const own = noteWithWords(known, text.trim(), { path, former });
  if (!own) return createOwnNote(vault, folder, name, note, role);
  const before = known.find(({ path }) => path === own.path)!.text;
  if (own.text !== before) {
    const context = ownContext(own.path, role);
    await vault.writeNote!(own.path, own.text, context, { expectedContent: before });
  }
  return own.path;
}

/** Where the words may lie by now: notes with this hash, and those that a search finds. */
async function placesOf(vault: Vault, hash: string, words: string): Promise<string[]> {
  const entries = Object.values(getNoteIndexManifest()?.entries ?? {});
  const alike = entries.filter((entry) => entry.hash === hash);
  const found = await vault.queryContext?.(cutText(words, SOUGHT_CHARS)).catch(() => []);
  return [...alike, ...(found ?? [])].map(({ path }) => path);
}

async function readNotes(vault: Vault, paths: readonly string[]): Promise<HeldWords[]> {
  const read = [...new Set(paths)].map(async (path) => {
    const text = await vault.readSafe?.(path).catch(() => null);
    return typeof text === 'string' ? [{ path, text }] : [];
  });
  return (await Promise.all(read)).flat();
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
  const options = vaultId ? { vaultId } : null;
  const wanted = joinPath(folder, `${fileName.replace(/\.md$/i, '')}.md`);
  return createInFreePlace(wanted, async (path) => {
    await vault.createNote!(path, text, ownContext(path, role), options);
    return path;
  });
}

function ownContext(path: string, role: NoteRole | undefined) {
  return buildWriteContext('user', 'ingest', [path], role && { role });
}
