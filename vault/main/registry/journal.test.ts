import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { loadKey } from './journal.ts';
import { byUser, openTestVault } from './testing.ts';

test('two who write first into a new vault share one key', async () => {
  const root = await mkdtemp(join(tmpdir(), 'orvane-journal-'));
  onTestFinished(() => rm(root, { recursive: true }));
  const [mine, theirs] = await Promise.all([loadKey(true, root), loadKey(true, root)]);
  expect(mine).toEqual(theirs);
});

test('git keeps away from the journal: an older one would stop every write', async () => {
  const vault = await openTestVault({ '.orvane/journal/key.json': 'from an earlier version' });
  const registry = vault.start();
  await registry.history();
  await registry.write('a.md', 'a', byUser('a.md'));
  expect(await vault.read('.orvane/journal/.gitignore')).toBe('*\n');
});
