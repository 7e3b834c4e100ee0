import { expect, onTestFinished, test, vi } from 'vitest';
import { createNoteSearch } from './note-search.ts';

test.each([
  ['initials', 'UX', ['n:Office.md']],
  ['a letter', 'u', []],
  ['a small number', '12', []],
])('%s in what notes say', async (_case, typed, found) => {
  const findTyped = vi.fn(async () => [{ path: 'Office.md', content: 'UX first', holds: 'some' }]);
  globalThis.orvane = { vault: { findTyped } } as never;
  onTestFinished(() => void (globalThis.orvane = undefined));
  const search = createNoteSearch({ titleOf: () => undefined, openNote() {} });
  expect((await search(typed)).map(({ id }) => id)).toEqual(found);
});
