import { appendFile, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { damagedFiles } from '#base/main/damaged-files.ts';
import type { SrRecord } from '../common/schedule.ts';
import { openKeptLearning } from './kept-learning.ts';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvane-learning-'));
});
afterEach(() => rm(folder, { recursive: true }));

const record = (reps: number): SrRecord => ({
  ease: 2.5,
  interval: 1,
  reps,
  lapses: 0,
  state: 'review',
  next_review: 2,
  last_review: 1,
});

test('a grade after a line that a crash cut off is not lost with it', async () => {
  const kept = openKeptLearning(folder);
  expect(await kept.read('u_a')).toEqual({ records: {}, decks: null });
  await kept.keepReviews('u_a', { a: record(1), b: record(1) });
  await appendFile(join(folder, 'u_a.reviews.jsonl'), '\n["c",{"ea');
  await kept.keepReviews('u_a', { a: record(2), b: null, d: record(1) });
  await kept.keepDecks('u_a', '{"decks":{}}');
  const again = await openKeptLearning(folder).read('u_a');
  expect(again).toEqual({ records: { a: record(2), d: record(1) }, decks: '{"decks":{}}' });
});

test('cards that were cut off are kept beside those that take their place', async () => {
  const kept = openKeptLearning(folder);
  await writeFile(join(folder, 'u_a.decks.json'), '{"decks":{"a"');
  expect((await kept.read('u_a')).decks).toBeNull();
  await kept.keepDecks('u_a', '{"decks":{}}');
  await kept.keepDecks('u_a', '{"decks":{"b":1}}');
  expect((await kept.read('u_a')).decks).toBe('{"decks":{"b":1}}');
  expect(await readFile(join(folder, 'u_a.decks.json.bad'), 'utf8')).toBe('{"decks":{"a"');
  expect(damagedFiles()).toEqual([join(folder, 'u_a.decks.json')]);
});

test('years of grades leave a short file', async () => {
  const kept = openKeptLearning(folder);
  const lines = Array.from({ length: 1100 }, (_, reps) => JSON.stringify(['a', record(reps)]));
  await appendFile(join(folder, 'u_a.reviews.jsonl'), lines.join('\n'));
  expect((await kept.read('u_a')).records).toEqual({ a: record(1099) });
  expect((await readFile(join(folder, 'u_a.reviews.jsonl'), 'utf8')).split('\n')).toHaveLength(1);
});
