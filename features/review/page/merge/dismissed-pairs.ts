// Pairs of notes that the user said are no duplicates.

import { onPageEvent } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import { notePairKey } from '#vault/common/similarity.ts';

const MOST_PAIRS = 500;

/** Keys of the pairs, the newest first. */
export function readDismissedPairs(): string[] {
  const stored = readStoredJson<unknown>('MERGE_DISMISSED', []);
  if (!Array.isArray(stored)) return [];
  return stored.filter((key) => typeof key === 'string' && key.includes('\0'));
}

export function dismissMergePair(a: string, b: string): void {
  const [key, known] = [notePairKey(a, b), readDismissedPairs()];
  if (!known.includes(key)) {
    writeStoredJson('MERGE_DISMISSED', [key, ...known].slice(0, MOST_PAIRS));
  }
}

export function restoreMergePair(a: string, b: string): void {
  const [key, known] = [notePairKey(a, b), readDismissedPairs()];
  if (known.includes(key)) {
    writeStoredJson(
      'MERGE_DISMISSED',
      known.filter((other) => other !== key),
    );
  }
}

/** A pair stays refused wherever its notes are moved. Answers what ends it. */
export function followRefusedPairs(): () => void {
  return onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    const known = readDismissedPairs();
    const moved = known.map((key) => {
      const [a = '', b = ''] = key
        .split('\0')
        .map((path) => rebasePath(path, oldPath, newPath) ?? path);
      return notePairKey(a, b);
    });
    if (moved.some((key, at) => key !== known[at])) writeStoredJson('MERGE_DISMISSED', moved);
  });
}
