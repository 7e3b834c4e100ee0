import { expect, test } from 'vitest';
import {
  allItems,
  countAll,
  EMPTY_QUEUE,
  nextFocused,
  planBatch,
  splitTitle,
  withLoaded,
  withoutApplied,
} from './queue.ts';
import type { ReviewItem, ReviewKind } from './sources.ts';

function item(kind: ReviewKind, id: string, paths: string[], batchable = true): ReviewItem {
  return { id, kind, title: id, reason: '', paths, batchable, ref: null };
}

const inbox = item('classer', 'c', ['Inbox/a.md']);
const link = item('lier', 'l', ['Inbox/a.md', 'b.md']);
const merge = item('fusionner', 'm', ['b.md', 'd.md'], false);
const queue = [inbox, link, merge].reduce(
  (queue, item) => withLoaded(queue, item.kind, { ok: true, items: [item] }),
  EMPTY_QUEUE,
);

test('inbox notes move before links are written, and merges never go together', () => {
  expect(planBatch(queue, [link, merge, inbox]).map(({ kind }) => kind)).toEqual([
    'classer',
    'lier',
  ]);
});

test('a link from a note that moved is out of date until it is searched for again', () => {
  const change = withoutApplied(queue, { done: ['c'], moved: [{ from: 'Inbox/a.md' }] });
  expect(allItems(change.queue).map(({ id }) => id)).toEqual(['m', 'l']);
  expect(planBatch(change.queue, [link])).toEqual([]);
  expect(change.reload).toEqual(['classer', 'fusionner']);
  const again = withLoaded(change.queue, 'lier', { ok: true, items: [link] });
  expect(planBatch(again, [link])).toHaveLength(1);
});

test('a merge takes along what speaks of its notes', () => {
  const { queue: left } = withoutApplied(queue, { done: ['m'], touched: ['b.md', 'd.md'] });
  expect(allItems(left).map(({ id }) => id)).toEqual(['c', 'l']);
  expect(left.stale).toEqual(new Set(['l']));
});

test('counts are unknown until a source has answered', () => {
  expect([countAll(EMPTY_QUEUE), countAll(queue)]).toEqual([null, 3]);
});

test('a title shows where a note goes, and the arrow keys stop at the ends', () => {
  expect(splitTitle('Idée → Projets → Alpha')).toEqual({
    main: 'Idée',
    arrow: '→',
    target: 'Projets → Alpha',
  });
  expect(splitTitle('A→B')).toEqual({ main: 'A→B' });
  expect(nextFocused(['a', 'b'], null, -1)).toBe('b');
  expect(nextFocused(['a', 'b'], 'b', 1)).toBe('b');
});
