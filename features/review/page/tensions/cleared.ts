// Pairs of notes that a model found to get along. Until one of them changes, nobody asks again.

import { isRecord } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { tensionPairKey } from '#vault/common/tensions.ts';
import type { CandidatePair } from '../../common/tensions/candidates.ts';

/** By path: when each note was changed. */
type Mtimes = ReadonlyMap<string, number>;
/** Of the pair with this key, both times in the order of the paths. */
type Cleared = [key: string, a: number, b: number];

const MOST_KEPT = 2000;

export function clearedPairs(mtimes: Mtimes): string[] {
  return readCleared().flatMap(([key, ...times]) => {
    const isSame = key.split('\u001f').every((path, at) => mtimes.get(path) === times[at]);
    return isSame ? key : [];
  });
}

export function rememberCleared({ a, b }: CandidatePair, mtimes: Mtimes): void {
  const key = tensionPairKey(a, b);
  const times = key.split('\u001f').map((path) => mtimes.get(path));
  if (times.includes(undefined)) return;
  const others = readCleared().filter(([known]) => known !== key);
  writeStoredJson('TENSION_CLEARED', [...others, [key, ...times]].slice(-MOST_KEPT));
}

function readCleared(): Cleared[] {
  const stored = readStoredJson<unknown>('TENSION_CLEARED', []);
  if (!Array.isArray(stored)) return [];
  return stored.filter(
    (entry): entry is Cleared =>
      Array.isArray(entry) && typeof entry[0] === 'string' && !isRecord(entry[1]),
  );
}
