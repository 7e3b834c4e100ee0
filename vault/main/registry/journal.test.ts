import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { loadKey } from './journal.ts';

test('two who write first into a new vault share one key', async () => {
  const root = await mkdtemp(join(tmpdir(), 'orvane-journal-'));
  onTestFinished(() => rm(root, { recursive: true }));
  const [mine, theirs] = await Promise.all([loadKey(true, root), loadKey(true, root)]);
  expect(mine).toEqual(theirs);
  // In a vault under git, another branch must not bring back an older journal.
  expect(await readFile(join(root, '.orvane/journal/.gitignore'), 'utf8')).toBe('*\n');
});
