// The proposals that the user ignored, to be brought back.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { listReviewDismissals, removeReviewDismissals } from '../dismissals.ts';
import { readDismissedPairs, restoreMergePair } from '../merge/dismissed-pairs.ts';
import type { IgnoredEntry } from './rows.ts';

/** What the user did not want: merges are kept apart from all else. */
export function listIgnored(): IgnoredEntry[] {
  const pairs = readDismissedPairs().map((id): IgnoredEntry => {
    const [a = '', b = ''] = id.split('\0');
    const title = `${noteBaseName(a)} ↔ ${noteBaseName(b)}`;
    return { id, kind: 'fusionner', title, pair: { a, b } };
  });
  const others = listReviewDismissals().map(({ id, kind }) => {
    const names = id
      .slice(kind.length + 1)
      .split('→')
      .map(noteBaseName);
    return { id, kind, title: names.join(' → ') };
  });
  return [...others, ...pairs];
}

export function restoreIgnored({ id, pair }: IgnoredEntry): void {
  if (pair) restoreMergePair(pair.a, pair.b);
  else removeReviewDismissals([id]);
}
