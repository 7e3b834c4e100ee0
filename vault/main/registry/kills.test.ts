import { expect, test } from 'vitest';
import { killWriters } from '#bench/kills.ts';

test('a killed process loses no note, tears none and leaves nothing behind', async () => {
  expect((await killWriters(8)).faults).toEqual([]);
}, 120_000);
