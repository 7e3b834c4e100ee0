import { expect, onTestFinished, test } from 'vitest';
import { readRecentNotes } from './recent-notes.ts';

test('the latest note is found behind a hundred conversations', async () => {
  const files = [...Array(100).keys(), 'note'].map((name, age) => ({
    path: name === 'note' ? 'Tea.md' : `Chats/2026-03-12-${name}.md`,
    mtime: 1000 - age,
    size: 1,
  }));
  globalThis.orvane = {
    vault: { recentMtimes: async (_since, most) => files.slice(0, most ?? 0) },
  };
  onTestFinished(() => {
    globalThis.orvane = undefined;
  });
  expect((await readRecentNotes()).map(({ path }) => path)).toEqual(['Tea.md']);
});
