// Where a note went that another program renamed or moved: it is one of those that are new since.

import { noteBaseName } from '../../common/paths/entries.ts';
import { readNoteIfThere } from './file.ts';

/** A sync service moves a note in two steps: the copy may come long before the old one goes. */
const MEMORY_MS = 60_000;
/** The vault is looked at every few seconds. */
const PATIENCE_MS = 6000;
const PAUSE_MS = 200;
const MOST_READ = 20;

/** When each path appeared, and when each was gone. */
const appeared = new Map<string, number>();
const gone = new Map<string, number>();

export function rememberPlaces(added: readonly string[], removed: readonly string[]): void {
  const now = Date.now();
  for (const places of [appeared, gone]) {
    for (const [path, time] of places) if (time < now - MEMORY_MS) places.delete(path);
  }
  for (const path of added) {
    gone.delete(path);
    appeared.set(path, now);
  }
  for (const path of removed) {
    appeared.delete(path);
    gone.set(path, now);
  }
}

/**
 * The new path of the note that held `text` at `path`, where that is beyond doubt. Waits until the
 * vault was looked at.
 */
export async function findNewPlace(path: string, text: string): Promise<string | undefined> {
  const end = Date.now() + PATIENCE_MS;
  while (!gone.has(path) && Date.now() < end) {
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  const isNamesake = (other: string) => noteBaseName(other) === noteBaseName(path);
  const others = [...appeared.keys()];
  const namesakes = await withText(others.filter(isNamesake));
  const moved = namesakes.filter((found) => isMostlySame(text, found.text));
  if (moved.length > 0) return theOnly(moved);
  if (text.trim() === '') return undefined;
  const renamed = await withText(others.filter((other) => !isNamesake(other)));
  return theOnly(renamed.filter((found) => found.text === text));
}

/** A program that moves a note may well bring its links and its header up to date. */
function isMostlySame(before: string, after: string): boolean {
  if (before === after) return true;
  const [old, now] = [before, after].map((text) => new Set(text.split(/\s*\n\s*/).filter(Boolean)));
  const kept = [...old!].filter((line) => now!.has(line)).length;
  return kept > 0 && kept * 2 >= Math.max(old!.size, now!.size);
}

/** None of a crowd: whatever filled the vault was no move of this note. */
async function withText(paths: readonly string[]): Promise<{ path: string; text: string }[]> {
  if (paths.length > MOST_READ) return [];
  const found = await Promise.all(
    paths.map(async (path) => ({ path, text: await readNoteIfThere(path).catch(() => undefined) })),
  );
  return found.flatMap(({ path, text }) => (text === undefined ? [] : { path, text }));
}

function theOnly(found: readonly { path: string }[]): string | undefined {
  return found.length === 1 ? found[0]!.path : undefined;
}
