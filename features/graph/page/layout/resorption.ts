// How many notes found their way from the fringe into the vault, counted across starts.

import { compareIds } from '#base/common/compare-ids.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { Archetype } from '../../common/domains.ts';

export interface ResorptionState {
  total: number;
  /** When a note was last woven in; 0 for never. */
  lastAt: number;
  /** The fringe as it was then. */
  fringe: string[];
  /** The domains against which it was measured. Absent: `flow`. */
  archetype?: Archetype;
}

export interface ResorptionChange {
  next: ResorptionState;
  /** Left the fringe and are still in the vault. */
  resorbed: string[];
  appeared: string[];
  /** Left the vault. */
  vanished: string[];
}

function readResorptionState(): ResorptionState {
  const state = readStoredJson<Partial<ResorptionState> | null>('RESORPTION_STATE', null);
  const isValid = typeof state?.total === 'number' && Array.isArray(state.fringe);
  return isValid ? (state as ResorptionState) : { total: 0, lastAt: 0, fringe: [] };
}

export function updateResorption(
  before: ResorptionState,
  { fringe, corpus }: { fringe: readonly string[]; corpus: ReadonlySet<string> },
  now: number,
): ResorptionChange {
  const current = new Set(fringe);
  const known = new Set(before.fringe);
  const left = before.fringe.filter((path) => !current.has(path)).sort(compareIds);
  const resorbed = left.filter((path) => corpus.has(path));
  const next = {
    total: before.total + resorbed.length,
    lastAt: resorbed.length > 0 ? now : before.lastAt,
    fringe: fringe.toSorted(compareIds),
  };
  const appeared = next.fringe.filter((path) => !known.has(path));
  return { next, resorbed, appeared, vanished: left.filter((path) => !corpus.has(path)) };
}

/** Keeps the new state. A fringe measured against other domains is a new beginning, not a count. */
export function refreshResorption(
  current: { fringe: readonly string[]; corpus: ReadonlySet<string> },
  archetype: Archetype,
  now = Date.now(),
): ResorptionChange {
  const before = readResorptionState();
  const change: ResorptionChange =
    (before.archetype ?? 'flow') === archetype
      ? updateResorption(before, current, now)
      : {
          next: { ...before, fringe: current.fringe.toSorted(compareIds) },
          resorbed: [],
          appeared: [],
          vanished: [],
        };
  change.next.archetype = archetype;
  writeStoredJson('RESORPTION_STATE', change.next);
  return change;
}
