/*
 * Tests the reranker first with small test models on disk, then with a fake scorer and a fake
 * clock that show how it fits its reading to a deadline. Each test gets a fresh folder that serves
 * both as user data and as the place of the models.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { writeTestModels } from '../../../../tools/make-test-models.ts';
import { createReranker } from './reranker.ts';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvane-reranker-'));
  setUserDataFolder(folder);
  vi.stubEnv('ULMAR_SEMANTIC_MODEL_DIR', folder);
});
afterEach(() => rm(folder, { recursive: true }));

test('the passage that answers comes out first, as soon as there is a model', async () => {
  const reranker = createReranker('small');
  const passages = ['Dormir tôt.', 'Une automobile rouge.'];
  // Without a model there is no score, and the same reranker must find the model once it is
  // written.
  expect(await reranker.score('Quelle voiture ?', passages)).toBeUndefined();
  await writeTestModels(folder);
  const [sleep, car] = (await reranker.score('Quelle voiture ?', passages))!;
  expect(car).toBeGreaterThan(0.9);
  expect(sleep).toBeLessThan(0.7);
  reranker.dispose();
});

test('no more is read than there is time for', async () => {
  await writeTestModels(folder);
  let cost = 0.2; // ms for each piece
  let width = 1;
  const clock = vi.spyOn(performance, 'now');
  let time = 0;
  clock.mockImplementation(() => time);
  const reranker = createReranker('small', {
    load: async () => ({ nativePaths: [], threadCap: '' }),
    dispose() {},
    async score(_question, passages) {
      // Time moves only here, so a passage costs exactly 0.2 × 192 = 38.4 ms.
      time += cost * passages.length * 192;
      return { logits: new Float32Array(passages.length * width), length: 192 };
    },
  });
  const eight = Array.from({ length: 8 }, () => 'x');
  const read = async (deadlineMs?: number) =>
    (await reranker.score('?', eight, deadlineMs ? { deadlineMs } : {}))?.length;

  // The first read, with no speed measured yet, takes 3. After that 250 / 38.4 allows 6, and
  // without a deadline all 8 are read.
  expect([await read(250), await read(250), await read()]).toEqual([3, 6, 8]);
  cost = 20;
  // At 3840 ms a passage, this read without a deadline shows how slow things are, so the next
  // seven decline.
  await read();
  for (let turn = 1; turn < 8; turn++) expect(await read(250)).toBeUndefined();
  expect(await read(250)).toBe(2); // the machine may have calmed down
  // Two zero logits for each passage come out as even odds.
  width = 2;
  expect(await reranker.score('?', ['x', 'y'])).toEqual([0.5, 0.5]);
  clock.mockRestore();
});
