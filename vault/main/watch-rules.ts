// What the watcher makes of two looks at the vault.

import { isIndexInfra } from '../common/paths/index-infra.ts';
import type { PathFact } from './universe/path-fact.ts';

/** Two misses in a row: a sync tool may replace the whole folder for a moment. */
export const ROOT_MISSING_TICKS = 2;

/** `fire` is true once for each time that the root goes away for good. */
export function rootWatchStep(misses: number, fact: PathFact): { misses: number; fire: boolean } {
  if (fact === 'dir') return { misses: 0, fire: false };
  return { misses: misses + 1, fire: misses + 1 === ROOT_MISSING_TICKS };
}

/** Paths that are new or have another time, then those that are gone. */
export function changedNotes(
  before: ReadonlyMap<string, number>,
  after: ReadonlyMap<string, number>,
): string[] {
  const changed = [...after.keys()].filter((path) => before.get(path) !== after.get(path));
  const removed = [...before.keys()].filter((path) => !after.has(path));
  return [...changed, ...removed];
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
