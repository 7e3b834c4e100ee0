import { expect, onTestFinished, test } from 'vitest';
import { filterTensions } from '../common/tensions.ts';
import { followTensionNotes, readContradictionList, saveContradictions } from './tensions.ts';

test('a note that was deleted while Orvane was closed settles its tension, until it is back', async () => {
  const files = new Set(['New.md', 'Tea.md', 'Zen.md']);
  globalThis.orvane = { vault: { exists: async (path) => files.has(path) } };
  onTestFinished(() => {
    globalThis.orvane = undefined;
    saveContradictions([]);
  });
  const tension = (a: string, b: string) => ({ a, b, reason: '', detectedAt: 1, resolved: false });
  const waiting = () => filterTensions(readContradictionList(), 'pending').map(({ a }) => a);
  saveContradictions([tension('New.md', 'Old.md'), tension('Tea.md', 'Zen.md')]);
  followTensionNotes();
  await expect.poll(waiting).toEqual(['Tea.md']);

  files.add('Old.md');
  followTensionNotes();
  await expect.poll(waiting).toHaveLength(2);
});
