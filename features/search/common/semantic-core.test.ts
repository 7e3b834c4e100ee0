/*
 * Pins down the rules of the index manifest, the ranking of rows by dot product and the reduction
 * of Markdown to plain words. The tests share no state: each builds its own small manifest, matrix
 * or text. Within the first test the order of calls matters, since a row must be freed before
 * another note can take it.
 */
import { expect, test } from 'vitest';
import { plainText } from './plain-text.ts';
import {
  applyDelete,
  applyUpsert,
  diffManifest,
  dotTopK,
  draftOf,
  emptyManifest,
  manifestCompatible,
} from './semantic-core.ts';

test('a new note takes the row of one that is gone, and the old list stays', () => {
  // Gives `a.md` row 0 and `b.md` row 1, so `rows` is 2 and no row is free.
  const before = emptyManifest('m', 2);
  for (const path of ['a.md', 'b.md']) applyUpsert(before, path, 1);
  const draft = draftOf(before);
  // Puts row 0 on the free list of the draft. `applyUpsert` looks there before it adds a row, so
  // `c.md` gets 0; were this step left out, it would get 2 and the file would grow.
  applyDelete(draft, 'a.md');
  expect(applyUpsert(draft, 'c.md', 1)).toBe(0);
  // A note already listed keeps its row, and only its time changes, here from 1 to 2.
  expect(applyUpsert(draft, 'b.md', 2)).toBe(1);
  // `rows` is still 2 because the freed row was used again. `before` still lists `a.md` because
  // `draftOf` copies the entries instead of sharing them.
  expect([draft.rows, Object.keys(before.entries)]).toEqual([2, ['a.md', 'b.md']]);
  const now = new Map(Object.entries({ 'b.md': 2, 'd.md': 1 }));
  // `b.md` has time 2 on both sides and is left alone, `d.md` has no entry yet, and `c.md` has an
  // entry but no note.
  expect(diffManifest(now, draft)).toEqual({ toEmbed: ['d.md'], toDelete: ['c.md'] });
});

test('a list that points beyond its vectors is not used', () => {
  const manifest = emptyManifest('m', 2);
  applyUpsert(manifest, 'a.md', 1);
  expect(manifestCompatible(manifest, 'm', 2)).toBe(true);
  expect(manifestCompatible(manifest, 'other', 2)).toBe(false);
  // `a.md` sits in row 0, and a row must be below `rows`: with 0 rows even the first is out of
  // range.
  expect(manifestCompatible({ ...manifest, rows: 0 }, 'm', 2)).toBe(false);
});

test('the closest rows come first', () => {
  // Four rows of two numbers, each of length 1. Against the question (1, 0) the score is simply
  // the first number of the row: 0, 1, 0.6 and 0.8 for rows 0 to 3.
  const matrix = Float32Array.of(0, 1, 1, 0, 0.6, 0.8, 0.8, 0.6);
  const rows = (choices: Omit<Parameters<typeof dotTopK>[2], 'count'>, count = 2) =>
    dotTopK(Float32Array.of(1, 0), matrix, { count, ...choices }).map(({ row }) => row);
  expect(rows({})).toEqual([1, 3]);
  // With row 1 skipped, row 3 (0.8) and row 2 (0.6) move up, so a skipped row does not use up one
  // of the two places.
  expect(rows({ skipRows: new Set([1]) })).toEqual([3, 2]);
  // Nine hits are allowed, but only the scores 1 and 0.8 reach 0.7: the list may be shorter than
  // `count`.
  expect(rows({ minScore: 0.7 }, 9)).toEqual([1, 3]);
});

// An alias wins over its target, and without one the target is shown. A fenced block vanishes with
// its content, while inline code keeps its words. The limit of 100 is longer than any of these
// texts, so cutting plays no part.
test.each([
  ['[[Folder/Note|Alias]] and [[Note]]', 'Alias and Note'],
  ['a\n```js\ncode\n```\nb `c`', 'a b c'],
  ['## Title\n> quoted **bold** [text](https://x.test)', 'Title quoted bold text'],
])('%j reads %j', (markdown, text) => {
  expect(plainText(markdown, 100)).toBe(text);
});

test('hostile markup holds nobody up', () => {
  const start = performance.now();
  // Openings that never close, or close over and over, can make a pattern try again from every
  // position. Only the pattern for fences sees the whole text, up to 120,000 characters for
  // `[a](`; the later ones get 1000 × 16 = 16,000.
  for (const mark of ['[[', '`', '*a', '[a](', '```']) plainText(mark.repeat(30_000), 1000);
  // The ten seconds cover all five marks together, so this catches runaway matching and not a
  // small slowdown.
  expect(performance.now() - start).toBeLessThan(10_000);
});
