// What a run must know of the vault: the names of all notes, and the texts of those that may speak of
// the same things. The others are never read.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createSlices } from '#base/page/slices.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import type { Receipt } from '../../common/checkpoint.ts';
import { nameDocument, type VaultNote } from '../../common/link-targets.ts';

const MOST_CHARS = 24_000;
const READS_AT_ONCE = 16;

/**
 * `names` are titles and links that may mean a note: their words decide which ones are read. The text
 * of the source itself is none of them: it says the same as the notes that come of it.
 */
export async function readVaultNotes(
  names: readonly string[],
  {
    aliasesOf = () => [],
    words: source,
  }: {
    aliasesOf?: ((path: string) => readonly string[]) | undefined;
    words?: string | undefined;
  },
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
    if (path !== source && !words.isDisjointFrom(nameDocument(known).titleWords)) wanted.push(note);
    await breathe();
  }
  await mapWithConcurrency(wanted, READS_AT_ONCE, async (note) => {
    const text = await vault?.readSafe?.(note.path).catch(() => null);
    if (typeof text === 'string') note.content = cutText(text, MOST_CHARS);
  });
  return notes;
}

/**
 * Where notes lie that a run wrote: where it put them, else where a note has the same name or title and
 * says that it comes from the same source. Null for those that are gone.
 */
export async function findWrittenNotes(notes: readonly Receipt[]): Promise<(string | null)[]> {
  const vault = getOrvane()?.vault;
  if (!vault?.exists || !vault.readSafe || !vault.scanIndex) return notes.map(({ path }) => path);
  const { exists, readSafe, scanIndex } = vault;
  const isThere = await mapWithConcurrency(notes, READS_AT_ONCE, ({ path }) => exists(path));
  if (isThere.every(Boolean)) return notes.map(({ path }) => path);
  const { entries = [] } = await scanIndex({ asEntries: true });
  const taken = new Set(notes.filter((_, at) => isThere[at]).map(({ path }) => path));
  const places: (string | null)[] = [];
  for (const [at, { path, content }] of notes.entries()) {
    let place = isThere[at] ? path : null;
    const title = headerLine(content, 'title');
    for (const entry of isThere[at] ? [] : entries) {
      const isNamed = noteBaseName(entry.path) === noteBaseName(path);
      if (taken.has(entry.path) || !(isNamed || title?.includes(entry.title))) continue;
      const text = await readSafe(entry.path).catch(() => null);
      const isSame = ['cluster', 'captured_at'].every(
        (key) => text !== null && headerLine(text, key) === headerLine(content, key),
      );
      if (!isSame) continue;
      place = entry.path;
      taken.add(place);
      break;
    }
    places.push(place);
  }
  return places;
}

function headerLine(text: string, key: string): string | undefined {
  return new RegExp(`^${key}: .*`, 'm').exec(text)?.[0];
}
