import { expect, onTestFinished, test } from 'vitest';
import { readRecentNotes } from './recent-notes.ts';

test('the latest note is found behind a hundred conversations and the figures of the month', async () => {
  const chats = Array.from({ length: 100 }, (_, at) => `Chats/2026-03-12-${at}.md`);
  const files = [...chats, 'tasks/metrics/2026-03.md', 'Tea.md'].map((path, age) => ({
    path,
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
