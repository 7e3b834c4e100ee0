// What the watcher makes of two looks at the vault.

import type { VaultChangedPayload } from '#contract/channels/vault.ts';
import { rebasePath } from '../common/paths/entries.ts';
import { isIndexInfra } from '../common/paths/index-infra.ts';
import { pathAndFolders } from '../common/paths/vault-path.ts';
import type { PathFact } from './universe/path-fact.ts';

/** Two misses in a row: a sync tool may replace the whole folder for a moment. */
const ROOT_MISSING_TICKS = 2;

/** `fire` is true once for each time that the root goes away for good. */
export function rootWatchStep(misses: number, fact: PathFact): { misses: number; fire: boolean } {
  if (fact === 'dir') return { misses: 0, fire: false };
  return { misses: misses + 1, fire: misses + 1 === ROOT_MISSING_TICKS };
}

export type NoteChanges = Pick<VaultChangedPayload, 'paths' | 'added' | 'changed' | 'removed'>;

/** Both looks give the time of each note; another time is a change. */
export function compareLooks(
  before: ReadonlyMap<string, number>,
  after: ReadonlyMap<string, number>,
): NoteChanges {
  const found = [...after.keys()].filter((path) => before.get(path) !== after.get(path));
  const removed = [...before.keys()].filter((path) => !after.has(path));
  return {
    paths: [...found, ...removed],
    added: found.filter((path) => !before.has(path)),
    changed: found.filter((path) => before.has(path)),
    removed,
  };
}

/** Where `moves` took notes, unless a look has found them there: somebody may have taken them on. */
export function unseenPlaces(
  moves: readonly (readonly [from: string, to: string])[],
  before: ReadonlyMap<string, number>,
  after: ReadonlyMap<string, number>,
): string[] {
  const places = moves.flatMap(([from, to]) => {
    if (before.has(from)) return to; // a note: many may move at once
    return [...before.keys()].flatMap((path) => rebasePath(path, from, to) ?? []);
  });
  return places.filter((path) => !before.has(path) && !after.has(path));
}

/**
 * Notes that came from outside. `own` are the notes and folders that Orvane wrote. A note that somebody
 * else moved keeps its time.
 */
export function arrivedNotes(
  { added, removed }: NoteChanges,
  own: readonly string[],
  before: ReadonlyMap<string, number>,
  after: ReadonlyMap<string, number>,
): string[] {
  const places = new Set(own);
  const left = new Set(removed.map((path) => before.get(path)));
  return added.filter(
    (path) =>
      !isIndexInfra(path) &&
      !left.has(after.get(path)) &&
      !pathAndFolders(path).some((place) => places.has(place)),
  );
}

/** True for what can be ingested: the name has an extension, and is more than that. */
export function isDocument(path: string): boolean {
  return /[^/]\.(?:pdf|txt)$/i.test(path) && !isIndexInfra(path);
}

/** The document from which a source sheet was made, as its header says. */
export function ingestedFrom(sheet: string): string | undefined {
  const value = /^source_ref:(.+)/m.exec(sheet)?.[1]?.trim();
  return value?.replace(/^["']/, '').replace(/["']$/, '') || undefined;
}
