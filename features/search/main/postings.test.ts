import { expect, test } from 'vitest';
import { createPostings, type Postings } from './postings.ts';

const listOf = (postings: Postings, term: number) => {
  const found: number[][] = [];
  postings.visit(term, (place, count) => found.push([place, count]));
  return found;
};

test('lists of any length come back, also from a copy', () => {
  const postings = createPostings();
  const expected = new Map<number, number[][]>();
  for (let place = 0; place < 30_000; place++) {
    for (const term of [0, place % 7, 1000 + place]) {
      const list = expected.get(term) ?? [];
      if (list.at(-1)?.[0] === place * 300) continue;
      list.push([place * 300, 1 + (place % 500)]);
      expected.set(term, list);
      postings.add(term, place * 300, 1 + (place % 500));
    }
  }
  const copy = createPostings(postings.save());
  for (const term of [0, 1, 6, 999, 1000, 30_999]) {
    expect(listOf(postings, term)).toEqual(expected.get(term) ?? []);
    copy.add(term, 1e9, 2);
    expect(listOf(copy, term)).toEqual([...(expected.get(term) ?? []), [1e9, 2]]);
  }
  expect(listOf(postings, 1)).toEqual(expected.get(1));
});
