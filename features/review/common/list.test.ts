/*
 * Checks how the review list reacts to what the user and the sources do: where the focus goes,
 * which rows show, what can be checked and which failures are kept. The tests build a list from a
 * few items with `listOf`, pass it through the functions of the list and the queue, and look at
 * the list that comes back.
 */
import { expect, test } from 'vitest';
import {
  EMPTY_LIST,
  type ReviewList,
  visibleItems,
  withBusy,
  withCheckToggled,
  withEnded,
  withFilter,
  withMoreRows,
  withoutGone,
  withoutIgnored,
  withPairMerged,
} from './list.ts';
import { beginLoading, withLoaded, withMergeUndone } from './queue.ts';
import type { ReviewItem, ReviewKind } from './sources.ts';

function item(kind: ReviewKind, id: string, paths = [`${id}.md`]): ReviewItem {
  return { id, kind, title: id, reason: '', paths, batchable: kind !== 'fusionner', ref: null };
}

const notes = ['a', 'b', 'c'].map((id) => item('classer', id));
/**
 * Both pairs contain `y.md`, so a merge of one touches the other.
 */
const pairs = [item('fusionner', 'm', ['x.md', 'y.md']), item('fusionner', 'n', ['y.md', 'z.md'])];
const link = item('lier', 'l');

/**
 * Each kind is loaded on its own, as if its source had answered.
 */
function listOf(...items: ReviewItem[]): ReviewList {
  const kinds = Map.groupBy(items, ({ kind }) => kind);
  let { queue } = EMPTY_LIST;
  for (const [kind, items] of kinds) queue = withLoaded(queue, kind, { ok: true, items });
  return { ...EMPTY_LIST, queue };
}
const idsOf = (list: ReviewList) => visibleItems(list).map(({ id }) => id);

// After the name come the focus before, the ignored ids and the focus expected.
test.each([
  ['the next one, after the one in focus', 'b', ['b'], 'c'],
  ['the last one, after the end of the list', 'c', ['c'], 'b'],
  ['the one that had it, after another', 'c', ['a'], 'c'],
  ['none, after all of them', 'a', ['a', 'b', 'c'], null],
])('what was ignored leaves the focus to %s', (_case, focused, ignored, next) => {
  const list = withoutIgnored({ ...listOf(...notes), focused }, new Set(ignored));
  expect(list.focused).toBe(next);
});

test('after a merge the next pair has the focus, and its notes are proposed again only once it is undone', () => {
  const merge = { id: 'm', moved: [], touched: ['x.md', 'y.md'], vanished: ['y.md'] };
  const before = { ...listOf(...pairs, item('fusionner', 'o'), link), focused: 'm' };
  // `n` leaves along with `m` because it holds `y.md`, which vanished in the merge; `o` shares no
  // note with them and takes the focus.
  const { list, reload } = withPairMerged(before, merge, true);
  expect([list.focused, idsOf(list), reload]).toEqual(['o', ['o', 'l'], ['fusionner']]);
  // The source has not heard of it yet.
  const late = { ok: true, items: pairs } as const;
  // The late answer has `m` and `n` again but not `o`, so just the link is left to show.
  const loaded = withLoaded(list.queue, 'fusionner', late);
  expect(idsOf({ ...list, queue: loaded })).toEqual(['l']);
  const undone = withLoaded(withMergeUndone(loaded, 'm'), 'fusionner', late);
  expect(idsOf({ ...list, queue: undone })).toEqual(['m', 'n', 'l']);
});

test('only what can be accepted with others now gets a check', () => {
  const list = withBusy(listOf(...notes, ...pairs, link), ['b']);
  const loading = { ...list, queue: beginLoading(list.queue, 'lier') };
  // `b` is busy, the pairs are not batchable and the links are loading, which leaves `a` and `c`.
  // `reduce` also passes an index, which a third parameter of `withCheckToggled` would receive.
  const checked = [...notes, ...pairs, link].reduce(withCheckToggled, loading).checked;
  expect([...checked]).toEqual(['a', 'c']);
});

test('links that are found again are still checked, and those that are not are forgotten', () => {
  const checked = withCheckToggled(listOf(link, item('lier', 'k')), link);
  const loading = { ...checked, queue: beginLoading(checked.queue, 'lier') };
  // No link is shown while they load, but the check is kept until the answer is in.
  expect(idsOf(loading)).toEqual([]);
  const load = (...items: ReviewItem[]) =>
    withoutGone({ ...loading, queue: withLoaded(loading.queue, 'lier', { ok: true, items }) });
  expect([...load(link).checked]).toEqual(['l']);
  // An answer without `l` takes its check away.
  expect([...load(notes[0]!).checked]).toEqual([]);
});

test('a proposal says why it failed until it succeeds', () => {
  const list = withBusy(listOf(...notes), ['a', 'b']);
  // Both have ended, so neither is busy, but only `b` has a reason to keep.
  const failed = withEnded(list, ['a', 'b'], new Map([['b', 'taken']]));
  expect([[...failed.failures], failed.busy.size]).toEqual([[['b', 'taken']], 0]);
  // `b` ends again, this time without a reason, and that clears the old one.
  expect(withEnded(failed, ['b']).failures.size).toBe(0);
});

test.each([
  ['tout', 'a'],
  ['classer', 'a'],
  ['lier', null],
  ['ignorees', null],
] as const)(
  'a note of the inbox in focus, then the filter "%s": the focus is on %s',
  (filter, focused) => {
    // The focus stays if the filter still shows its item, and is dropped otherwise.
    expect(withFilter({ ...listOf(...notes), focused: 'a' }, filter).focused).toBe(focused);
  },
);

test('hundreds of rows come by the hundred', () => {
  const many = listOf(...Array.from({ length: 250 }, (_, at) => item('classer', `${at}`)));
  // One kind shows 100 of its 250 rows at first, and 200 after one request for more.
  expect(visibleItems(many)).toHaveLength(100);
  expect(visibleItems(withMoreRows(many, 'classer'))).toHaveLength(200);
});
