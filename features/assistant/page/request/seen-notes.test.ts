import { expect, test } from 'vitest';
import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { seenNotes } from './seen-notes.ts';

test('what was worked out from the notes holds until one of them changes, not a conversation', () => {
  const note = (path: string) => ({ path }) as NoteIndexEntry;
  const manifestOf = (...notes: NoteIndexEntry[]) => {
    const entries = Object.fromEntries(notes.map((note) => [note.path, note]));
    return { version: 1, generatedAt: 0, entries } as const;
  };
  const [tea, cup] = [note('Tea.md'), note('Cups/Cup.md')];
  const first = seenNotes(manifestOf(tea, note('Chats/Tea.md'), cup));
  expect(first).toEqual([tea, cup]);
  expect(seenNotes(manifestOf(tea, note('Chats/Tea.md'), cup, note('Chats/Cup.md')))).toBe(first);
  expect(seenNotes(manifestOf(tea, cup))).toBe(first);
  expect(seenNotes(manifestOf(note('Tea.md'), cup))).not.toBe(first);
  expect(seenNotes(manifestOf(cup))).toEqual([cup]);
  expect(seenNotes(manifestOf())).toEqual([]);
});
