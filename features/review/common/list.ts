// The proposals as the user has them before them: what is in sight, in focus, checked or being written.

import type { MergeEffects } from './merge/undo-record.ts';
import {
  allItems,
  EMPTY_QUEUE,
  isCheckable,
  itemsOf,
  type ReviewQueue,
  withMerge,
  withoutApplied,
} from './queue.ts';
import { REVIEW_SOURCES, type ReviewItem, type ReviewKind } from './sources.ts';

export const FILTERS = [
  'tout',
  'ia',
  'classer',
  'lier',
  'ranger',
  'fusionner',
  'ignorees',
] as const;

export type ReviewFilter = (typeof FILTERS)[number];

/** All ids are those of proposals. */
export interface ReviewList {
  queue: ReviewQueue;
  filter: ReviewFilter;
  focused: string | null;
  checked: ReadonlySet<string>;
  /** What was decided of them is being written. */
  busy: ReadonlySet<string>;
  /** Why the last try failed. */
  failures: ReadonlyMap<string, string>;
  /** How many rows of a kind are shown, where these are not the first ones only. */
  shown: ReadonlyMap<ReviewFilter, number>;
}

/** A queue of thousands would take a second to draw, and nobody reads so far. */
export const ROWS_SHOWN = 100;

export const EMPTY_LIST: ReviewList = {
  queue: EMPTY_QUEUE,
  filter: 'tout',
  focused: null,
  checked: new Set(),
  busy: new Set(),
  failures: new Map(),
  shown: new Map(),
};

/** In sight, in their order: the arrow keys go through them. */
export function visibleItems({ queue, filter, shown }: ReviewList): ReviewItem[] {
  const kinds = REVIEW_SOURCES.filter((kind) => filter === 'tout' || filter === kind);
  return kinds.flatMap((kind) => itemsOf(queue, kind).slice(0, shown.get(kind) ?? ROWS_SHOWN));
}

export function findItem({ queue }: ReviewList, id: string | null): ReviewItem | undefined {
  return id === null ? undefined : allItems(queue).find((item) => item.id === id);
}

export function focusedItem(list: ReviewList): ReviewItem | undefined {
  return findItem(list, list.focused);
}

export function checkedItems({ queue, checked }: ReviewList): ReviewItem[] {
  return allItems(queue).filter(({ id }) => checked.has(id));
}

/** Nothing is under way that could change it. */
export function isFree({ queue, busy }: ReviewList, { id, kind }: ReviewItem): boolean {
  return queue.sources[kind].status === 'ready' && !busy.has(id);
}

/** What the new filter hides loses the focus. */
export function withFilter(list: ReviewList, filter: ReviewFilter): ReviewList {
  const kind = focusedItem(list)?.kind;
  const isHidden = filter === 'ignorees' || (kind && filter !== 'tout' && filter !== kind);
  return { ...list, filter, ...(isHidden && { focused: null }) };
}

export function withCheckToggled(list: ReviewList, item: ReviewItem): ReviewList {
  if (!isCheckable(list.queue, item) || !isFree(list, item)) return list;
  return { ...list, checked: list.checked.symmetricDifference(new Set([item.id])) };
}

export function withMoreRows({ shown, ...list }: ReviewList, filter: ReviewFilter): ReviewList {
  const count = (shown.get(filter) ?? ROWS_SHOWN) + ROWS_SHOWN;
  return { ...list, shown: new Map(shown).set(filter, count) };
}

export function withBusy(list: ReviewList, ids: Iterable<string>): ReviewList {
  return { ...list, busy: list.busy.union(new Set(ids)) };
}

/** What was under way has ended; `failed` tells of which of them it did not succeed, and why. */
export function withEnded(
  list: ReviewList,
  ids: Iterable<string>,
  failed: ReadonlyMap<string, string> = new Map(),
): ReviewList {
  const ended = new Set(ids);
  const others = [...list.failures].filter(([id]) => !ended.has(id));
  return withoutGone({
    ...list,
    busy: list.busy.difference(ended),
    failures: new Map([...others, ...failed]),
  });
}

export function withoutFailure(list: ReviewList, id: string): ReviewList {
  const failures = new Map(list.failures);
  failures.delete(id);
  return { ...list, failures };
}

/** Only what is there can have the focus, and only what can be accepted with others a check. */
export function withoutGone(list: ReviewList): ReviewList {
  const { queue, checked } = list;
  const able = allItems(queue).filter((item) => isCheckable(queue, item));
  return {
    ...list,
    focused: focusedItem(list)?.id ?? null,
    checked: checked.intersection(new Set(able.map(({ id }) => id))),
  };
}

/** Where one of them had the focus, the next row has it: it lies under the hand now. */
export function withoutIgnored(list: ReviewList, ids: ReadonlySet<string>): ReviewList {
  const at = visibleItems(list).findIndex(({ id }) => ids.has(id));
  const left = { ...list, queue: withoutApplied(list.queue, { done: ids }).queue };
  const isFocused = list.focused !== null && ids.has(list.focused);
  return withoutGone(isFocused ? withFocusAt(left, at) : left);
}

/** Where the user waited for it, the next row has the focus. */
export function withPairMerged(
  list: ReviewList,
  merge: MergeEffects,
  isWaitedFor: boolean,
): { list: ReviewList; reload: ReviewKind[] } {
  const at = isWaitedFor ? visibleItems(list).findIndex(({ id }) => id === merge.id) : -1;
  const { queue, reload } = withMerge(list.queue, merge);
  const left = withoutFailure({ ...list, queue }, merge.id);
  return { list: withoutGone(at === -1 ? left : withFocusAt(left, at)), reload };
}

/** The row at `at`, or the one nearest to it. */
function withFocusAt(list: ReviewList, at: number): ReviewList {
  const rows = visibleItems(list);
  const focused = rows[Math.min(Math.max(at, 0), rows.length - 1)]?.id ?? null;
  return { ...list, focused };
}
