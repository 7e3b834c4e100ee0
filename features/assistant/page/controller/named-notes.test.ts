import { expect, test } from 'vitest';
import { readMentions } from './named-notes.ts';

test('the note of the conversation may be empty, the others say something', async () => {
  const notes: Record<string, string> = { 'a.md': '', 'b.md': ' ', 'c.md': 'C', 'Chats/d.md': 'D' };
  const read = async (path: string) => notes[path] ?? null;
  expect(await readMentions(['a.md', 'b.md', 'Chats/d.md', 'c.md', 'c.md'], read, 'a.md')).toEqual([
    { path: 'a.md', excerpt: '', isSubject: true },
    { path: 'c.md', excerpt: 'C' },
  ]);
  expect(await readMentions(['gone.md'], read, 'gone.md')).toEqual([]);
});
