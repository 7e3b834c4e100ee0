// The proposals of this universe that the user set aside.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import {
  type Dismissal,
  dismissalsFrom,
  inboxDismissKey,
  type ReviewDismissals,
  withDismissals,
} from '../common/dismissals.ts';

export function readReviewDismissals(): ReviewDismissals {
  return dismissalsFrom(readStoredJson<unknown>('REVIEW_DISMISSED', null));
}

export function addReviewDismissals(
  added: readonly Pick<Dismissal, 'id' | 'kind'>[],
  now = Date.now(),
): void {
  const known = readReviewDismissals();
  const all = withDismissals(known, added, now);
  if (all !== known) writeStoredJson('REVIEW_DISMISSED', all);
}

export function removeReviewDismissals(ids: readonly string[]): void {
  const known = readReviewDismissals();
  const left = Object.entries(known.items).filter(([id]) => !ids.includes(id));
  if (left.length === Object.keys(known.items).length) return;
  writeStoredJson('REVIEW_DISMISSED', { v: 1, items: Object.fromEntries(left) });
}

/** The newest first. */
export function listReviewDismissals(): Dismissal[] {
  const { items } = readReviewDismissals();
  const list = Object.entries(items).map(([id, { kind, at }]) => ({ id, kind, at }));
  return list.sort((one, other) => other.at - one.at);
}

/** What of an inbox still waits to be sorted. */
export function filterDismissedInbox<Entry extends { path: string }>(
  entries: readonly Entry[],
): Entry[] {
  const { items } = readReviewDismissals();
  return entries.filter(({ path }) => !Object.hasOwn(items, inboxDismissKey(path)));
}
