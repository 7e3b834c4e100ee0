// What a run must know of the vault: the names of all notes, and the texts of those that may speak of
// the same things. The others are never read.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createSlices } from '#base/page/slices.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { nameDocument, type VaultNote } from '../../common/link-targets.ts';

const MOST_CHARS = 24_000;
const READS_AT_ONCE = 16;

/** `names` are titles and links that may mean a note: their words decide which ones are read. */
export async function readVaultNotes(
  names: readonly string[],
  aliasesOf: (path: string) => readonly string[] = () => [],
): Promise<VaultNote[]> {
  const vault = getOrvane()?.vault;
  const manifest = getNoteIndexManifest();
  const entries = manifest
    ? Object.values(manifest.entries)
    : ((await vault?.scanIndex?.({ asEntries: true }))?.entries ?? []);
  const words = new Set(names.flatMap((name) => [...nameDocument(name).titleWords]));
  const breathe = createSlices();
  const notes: VaultNote[] = [];
  const wanted: VaultNote[] = [];
  for (const { path, title } of entries) {
    const note = { path, title, aliases: aliasesOf(path) };
    notes.push(note);
    const known = [title, noteBaseName(path), ...note.aliases].join(' ');
    if (!words.isDisjointFrom(nameDocument(known).titleWords)) wanted.push(note);
    await breathe();
  }
  await mapWithConcurrency(wanted, READS_AT_ONCE, async (note) => {
    const text = await vault?.readSafe?.(note.path).catch(() => null);
    if (typeof text === 'string') note.content = cutText(text, MOST_CHARS);
  });
  return notes;
}
